#pragma once
#include "framework/base/Guarded.h"
#include "transports/common/Transfer.h"
#include "transports/usb/search/UsbDevices.h"

namespace kiv {

/// What all pipes to devices have in common: where the device is, and the open file. One thread at a time uses
/// a pipe; its class says what others may call.
class UsbPipe {
public:
  /// The device is somewhere else now: counts from the next open. Any thread may call.
  void setDevice(UsbDevices::Device device) { device_.set(std::move(device)); }

protected:
  explicit UsbPipe(UsbDevices::Device device) : device_(std::move(device)) {}
  ~UsbPipe() = default;

  std::string getPath(const char* suffix) const { return device_.get()->getDevicePath() + suffix; }
  DWORD getReadPacketSize() const { return device_.get()->getReadPacketSize(); }
  /// Answers 0 or a Win32 code, and the file stays closed then.
  int openFile(const std::string& path, DWORD access, DWORD share, DWORD flags) {
    file_ = Handle(CreateFileA(path.c_str(), access, share, nullptr, OPEN_EXISTING, flags, nullptr));
    return file_ ? ERROR_SUCCESS : GetLastError();
  }

  Handle file_;

private:
  Guarded<UsbDevices::Device> device_;
};

}  // namespace kiv
