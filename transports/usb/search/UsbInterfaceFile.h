#pragma once
#include <string>

#include "framework/base/Handle.h"

namespace kiv {

/// An interface that is open for questions about it. One that cannot be opened answers none.
class UsbInterfaceFile {
public:
  explicit UsbInterfaceFile(const std::string& path, DWORD access = GENERIC_READ | GENERIC_WRITE,
                            DWORD share = FILE_SHARE_READ | FILE_SHARE_WRITE)
      : file_(path.empty() ? nullptr
                           : CreateFileA(path.c_str(), access, share, nullptr, OPEN_EXISTING, 0, nullptr)) {}

  explicit operator bool() const { return static_cast<bool>(file_); }
  HANDLE get() const { return file_.get(); }

  /// The size of the answer, at most that of the record; 0 when there is none.
  template <class Input, class Output>
  size_t ask(DWORD code, Input input, Output& output) const {
    return ask(code, &input, sizeof input, &output, sizeof output);
  }
  template <class Output>
  size_t ask(DWORD code, Output& output) const {
    return ask(code, nullptr, 0, &output, sizeof output);
  }

private:
  size_t ask(DWORD code, void* input, DWORD inputSize, void* output, DWORD outputSize) const {
    DWORD size = 0;
    bool answered =
        file_ && DeviceIoControl(file_.get(), code, input, inputSize, output, outputSize, &size, nullptr);
    return answered ? size : 0;
  }

  const Handle file_;
};

}  // namespace kiv
