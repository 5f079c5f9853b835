#pragma once
#include <chrono>
#include <optional>
#include <string>

#include "platform/devices/usb/UsbDevice.h"

namespace platform {

/// The device's functions, in the order of its interfaces.
enum Function : size_t { kPrinter, kScanner, kPanel };

/// What a device's functions are connected by: a USB cable, a network. Pipes are numbered as those of USB are.
class Line {
public:
  virtual ~Line() = default;

  /// What a host has written with one call, as far as the line can tell. Nothing when the limit has passed.
  virtual std::optional<std::string> take(UsbPipeName pipe, std::chrono::milliseconds limit) = 0;
  virtual void send(UsbPipeName pipe, const std::string& bytes) = 0;
  /// Waits until the host wants more than it has got.
  virtual bool waitForReader(UsbPipeName pipe, std::chrono::milliseconds limit) = 0;
};

}  // namespace platform
