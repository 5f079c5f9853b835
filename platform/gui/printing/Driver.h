#pragma once
#include <array>
#include <string>

#include "platform/base/Inner.h"
#include "platform/include/winddi.h"

namespace platform::printing {

/// A printer driver's library and its functions.
class Driver {
public:
  /// Throws std::runtime_error when it is none.
  explicit Driver(const std::string& path);
  ~Driver();
  Driver(const Driver&) = delete;

  /// Null when the driver leaves it to the system. The type is that of winddi.h: find<PFN_DrvBitBlt>(INDEX_DrvBitBlt).
  template <class Function>
  Function* find(ULONG index) const {
    return reinterpret_cast<Function*>(functions_.at(index));
  }

private:
  HMODULE library_;
  std::array<PFN, 128> functions_{};
};

/// Loads it for the first device context, and lets it go with the last one.
class DriverInUse {
public:
  /// False, with the last error, when there is no such driver.
  explicit DriverInUse(std::string path);
  ~DriverInUse();
  DriverInUse(const DriverInUse&) = delete;

  explicit operator bool() const { return driver_ != nullptr; }
  const Driver& operator*() const { return *driver_; }

private:
  const std::string path_;
  const Driver* driver_ = nullptr;
};

}  // namespace platform::printing
