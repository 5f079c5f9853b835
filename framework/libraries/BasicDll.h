#pragma once
#include "framework/libraries/DllHandler.h"

namespace kiv {

/// Binds a library by its file name for as long as the object lives. The first holder loads it and has the
/// handler start it; the last one has the handler end it and frees it.
template <class Handler = DllHandler>
class BasicDll final : public BoundDll {
public:
  BasicDll() = default;
  explicit BasicDll(const std::string& fileName) { init(fileName); }
  ~BasicDll() { release(); }

  /// Raises a Win32Exception when there is no such library, and what the handler raises; then nothing is
  /// held.
  void init(const std::string& fileName) { bind(fileName); }

private:
  void initialize() override { handler_.init(*this); }
  void uninitialize() override { handler_.uninit(*this); }

  Handler handler_;
};

}  // namespace kiv
