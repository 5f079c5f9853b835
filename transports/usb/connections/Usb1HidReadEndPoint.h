#pragma once
#include "framework/base/Data.h"
#include "transports/usb/search/UsbPipe.h"

namespace kiv {

/// Brings the reports of a panel of buttons, one per read. Only setContinueReadingOff may be called on any
/// thread.
class Usb1HidReadEndPoint : public UsbPipe {
public:
  explicit Usb1HidReadEndPoint(UsbDevices::Device device) : UsbPipe(std::move(device)) {}

  /// For a closed one. Answers 0 or a Win32 code.
  int open();
  void close();
  /// Waits a second for a report and appends it, with its size as the attribute. The status is 0, also for a
  /// read without a report that was ended early; 1460 when none came, or the device is gone: the next open tells
  /// which.
  void read(Data& report);
  /// Ends the read under way, or the next one.
  void setContinueReadingOff();

private:
  Event stopReadingEvent_{false};
  Transfer transfer_;
  std::vector<unsigned char> buffer_;
};

}  // namespace kiv
