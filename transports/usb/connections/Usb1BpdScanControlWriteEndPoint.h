#pragma once
#include "framework/base/Data.h"
#include "transports/usb/search/UsbPipe.h"

namespace kiv {

/// Carries requests to a Bpd scanner; it is opened for each. The operations answer 0 or a Win32 code.
class Usb1BpdScanControlWriteEndPoint : public UsbPipe {
public:
  explicit Usb1BpdScanControlWriteEndPoint(UsbDevices::Device device) : UsbPipe(std::move(device)) {}

  int doOpen() { return openFile(getPath("\\0"), GENERIC_WRITE, FILE_SHARE_WRITE, 0); }
  /// Writes the unread bytes and consumes none. Leaves its result in the status, and how much was written as the
  /// attribute.
  int doWrite(Data& data);
  int doClose();
};

}  // namespace kiv
