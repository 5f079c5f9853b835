#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// Makes the book of bound libraries outlive all static objects of the files that include this: such an object
/// may have a library to give back when the module goes.
static const struct BindingsOutlive { BindingsOutlive(); } bindingsOutlive;

/// What BasicDll is without its handler, and what a handler sees of it: a library's exports, looked up at
/// every call.
class BoundDll {
public:
  /// Raises a Win32Exception when the library has no such export.
  FARPROC getProcAddress(const char* name) const;
  /// The same as a function: getFunction<int(DWORD)>("KivOpenPrinter").
  template <class Function>
  Function* getFunction(const char* name) const {
    return reinterpret_cast<Function*>(reinterpret_cast<void*>(getProcAddress(name)));
  }

protected:
  BoundDll() = default;
  ~BoundDll() = default;
  BoundDll(const BoundDll&) = delete;
  BoundDll& operator=(const BoundDll&) = delete;

  void bind(const std::string& fileName);
  void release() noexcept;

private:
  virtual void initialize() = 0;
  virtual void uninitialize() = 0;

  HMODULE module_ = nullptr;
};

}  // namespace kiv
