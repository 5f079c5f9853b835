#pragma once
#include "transports/usb/connections/Usb1PrintEndPoint.h"

namespace kiv {

/// Carries print data and commands to a printer. It is opened for each write: while it is open, no other
/// program can print.
class Usb1PrintWriteEndPoint : public Usb1PrintEndPoint {
public:
  explicit Usb1PrintWriteEndPoint(UsbDevices::Device device)
      : Usb1PrintEndPoint("Usb1PrintWriteEndPoint", std::move(device)) {}

  /// For a write with a time limit the setting "Usb1UseNonoverlappedWrites" does not count: only an overlapped one can
  /// be given up.
  int open(bool hasTimeLimit = false) {
    hasTimeLimit_ = hasTimeLimit;
    return Usb1PrintEndPoint::open();
  }

  // Both write the unread bytes and consume none. They leave their result in the data's status, and the number
  // of bytes that the printer took as its attribute.

  /// Waits as long as the printer has no paper.
  int write(Data& data);
  /// Answers 997 when the time is over.
  int write(Data& data, DWORD milliseconds);

private:
  int doOpen() override;
  int transfer(Data& data, DWORD milliseconds);
  int writeData(const Data& data, DWORD& written);
  int writeOverlappedData(const Data& data, DWORD& written, DWORD milliseconds);

  bool hasTimeLimit_ = false, isOverlapped_ = true;  // since it was opened
  Transfer transfer_;
};

}  // namespace kiv
