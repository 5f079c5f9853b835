#pragma once
#include <string>

#include "platform/include/winbase.h"

namespace platform {

/// A printer driver as the registry lists it; the files lie in the drivers' folder.
struct PrinterDriver {
  /// Without a name when there is none.
  static PrinterDriver find(const std::string& name);
  explicit operator bool() const { return !name.empty(); }

  std::string name;
  std::string drawing, forPrograms, data, help, monitor, datatype;
  std::string others;  // texts, each with its end
};

/// The half of a driver that programs see, in this process as long as the object lives.
class DriverForPrograms {
public:
  /// Not loaded, with the last error, when there is no such driver.
  explicit DriverForPrograms(const PrinterDriver& driver);
  ~DriverForPrograms();
  DriverForPrograms(const DriverForPrograms&) = delete;

  explicit operator bool() const { return library_ != nullptr; }
  /// Null when the driver does not know the call.
  template <class Function>
  Function* find(const char* name) const {
    return reinterpret_cast<Function*>(library_ ? GetProcAddress(library_, name) : nullptr);
  }
  /// What the driver answers, or the given value when it does not know the call.
  template <class Function, class Result, class... Arguments>
  Result call(const char* name, Result otherwise, Arguments... arguments) const {
    auto* function = find<Function>(name);
    return function ? function(arguments...) : otherwise;
  }

private:
  const HMODULE library_;
};

/// A printer gets its driver: its first settings, and all that the driver wants to set up around it. Answers a code;
/// with another one than 0 the driver does not accept the printer.
DWORD prepareWithDriver(const std::string& printer, const std::string& driver);

}  // namespace platform
