#pragma once
#include <windows.h>

#include <memory>

namespace kiv {

/// A library that others deliver, or do not; held as long as the object lives.
class OutsideLibrary {
public:
  OutsideLibrary() = default;
  /// By the system's search order, or by its path. An empty name loads nothing.
  explicit OutsideLibrary(const char* name) : module_(*name ? LoadLibraryA(name) : nullptr) {}

  explicit operator bool() const { return module_ != nullptr; }
  /// For its resources; null when it is missing.
  HMODULE handle() const { return module_.get(); }
  /// Null when the library is missing, or has no such export: find<int(DWORD)>("Query").
  template <class Function>
  Function* find(const char* name) const {
    return module_ ? reinterpret_cast<Function*>(GetProcAddress(module_.get(), name)) : nullptr;
  }

private:
  struct Freer {
    void operator()(HMODULE module) const { FreeLibrary(module); }
  };
  std::unique_ptr<std::remove_pointer_t<HMODULE>, Freer> module_;
};

}  // namespace kiv
