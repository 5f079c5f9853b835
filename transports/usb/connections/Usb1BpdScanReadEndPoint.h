#pragma once
#include "transports/usb/search/UsbPipe.h"

namespace kiv {

/// A pipe on which a Bpd scanner sends. Only abort may be called on any thread. The operations answer 0 or a
/// Win32 code.
class Usb1BpdScanReadEndPoint : public UsbPipe {
public:
  int open();
  /// One transfer. Answers 1223 when it was aborted, and 997 when it failed after it had begun.
  int read(void* buffer, DWORD size, DWORD& count);
  /// Reads until that many bytes have come. When it fails, `count` tells how many there are.
  int readComplete(void* buffer, DWORD size, DWORD& count);
  /// Ends the read under way, or the next one.
  int abort();
  int close();

protected:
  /// How the kinds differ.
  struct Kind {
    const char* name;
    const char* suffix;
    DWORD settleTime;  // after an open, in milliseconds
    bool isLogged;     // what it reads
  };

  Usb1BpdScanReadEndPoint(const Kind& kind, UsbDevices::Device device)
      : UsbPipe(std::move(device)), kind_(kind) {}
  ~Usb1BpdScanReadEndPoint() = default;

private:
  const Kind& kind_;
  Event abortEvent_{false};
  Transfer transfer_;
};

/// Replies and events.
class Usb1BpdScanControlReadEndPoint : public Usb1BpdScanReadEndPoint {
public:
  explicit Usb1BpdScanControlReadEndPoint(UsbDevices::Device device)
      : Usb1BpdScanReadEndPoint(kKind, std::move(device)) {}

private:
  static constexpr Kind kKind{"Usb1BpdScanControlReadEndPoint", "\\1", 750, true};
};

/// Image data.
class Usb1BpdScanDataReadEndPoint : public Usb1BpdScanReadEndPoint {
public:
  explicit Usb1BpdScanDataReadEndPoint(UsbDevices::Device device)
      : Usb1BpdScanReadEndPoint(kKind, std::move(device)) {}

private:
  static constexpr Kind kKind{"Usb1BpdScanDataReadEndPoint", "", 0, false};
};

}  // namespace kiv
