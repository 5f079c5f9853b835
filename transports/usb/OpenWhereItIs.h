#pragma once
#include "framework/Guarded.h"
#include "transports/usb/FindAgain.h"

namespace kiv {

/// Opens a connection that may be older than the last time its device was plugged in: when nothing is at the
/// device's path, it looks where the device is now and tries again. Answers 0 or a Win32 code.
template <std::invocable Open>
int openWhereItIs(Guarded<UsbDevices::Device>& device, Open open) {
  const int code = open();
  UsbDevices::Device moved = code == ERROR_FILE_NOT_FOUND ? findMoved(*device.get()) : nullptr;
  if (!moved) return code;
  device.set(moved);
  return open();
}

}  // namespace kiv
