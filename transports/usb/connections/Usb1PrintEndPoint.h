#pragma once
#include "framework/base/Data.h"
#include "transports/usb/search/UsbPipe.h"

namespace kiv {

/// A pipe of a printer:
///
///              open            a transfer fails
///     Closed -------> Open -----------------------> Error
///        ^              |                             |
///        +--------------+------------ close ----------+
///
/// What the picture does not have answers 1, but for closing what is closed.
class Usb1PrintEndPoint : public UsbPipe {
public:
  /// Both answer 0 or a Win32 code.
  int open();
  int close();

protected:
  enum State { kClosed, kOpen, kError };

  Usb1PrintEndPoint(const char* name, UsbDevices::Device device) : UsbPipe(std::move(device)), name_(name) {}
  ~Usb1PrintEndPoint() = default;

  virtual int doOpen() = 0;
  bool isOpen() const { return state_ == kOpen; }
  void changeState(State state);
  int refuse(const char* operation) const;

private:
  const char* const name_;
  State state_ = kClosed;
};

}  // namespace kiv
