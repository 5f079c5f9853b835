#pragma once
#include <windows.h>

#include <memory>

namespace kiv {

/// Owns a handle of the system. Null and INVALID_HANDLE_VALUE, which files answer, both mean that there is
/// none.
class Handle {
public:
  Handle() = default;
  explicit Handle(HANDLE handle) : owned_(handle == INVALID_HANDLE_VALUE ? nullptr : handle) {}

  explicit operator bool() const { return owned_ != nullptr; }
  HANDLE get() const { return owned_.get(); }
  void close() { owned_.reset(); }

private:
  struct Closer {
    void operator()(HANDLE handle) const { CloseHandle(handle); }
  };
  std::unique_ptr<void, Closer> owned_;
};

}  // namespace kiv
