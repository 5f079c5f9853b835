#pragma once
#include "transports/usb/connections/Usb1PrintEndPoint.h"

namespace kiv {

/// Brings replies and alerts from a printer. It stays open for as long as somebody listens.
class Usb1PrintReadEndPoint : public Usb1PrintEndPoint {
public:
  explicit Usb1PrintReadEndPoint(UsbDevices::Device device)
      : Usb1PrintEndPoint("Usb1PrintReadEndPoint", std::move(device)) {}

  /// Waits until the printer sends something, and appends that. Answers 0 or a Win32 code, and leaves it in the
  /// status.
  int read(Data& data);
  /// Ends the read under way, or the next one, with 995. Any thread may call.
  void abort() { abortEvent_.set(); }

private:
  int doOpen() override;

  Event abortEvent_{false};
  Transfer transfer_;
  std::vector<unsigned char> buffer_;
};

}  // namespace kiv
