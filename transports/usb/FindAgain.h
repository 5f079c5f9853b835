#pragma once
#include "transports/common/Reader.h"
#include "transports/usb/UsbDevices.h"

namespace kiv {

/// Searches for a device that a read thread has lost. Null when it is not plugged in, or the thread is asked to end
/// meanwhile. The parameters say what to look for; all when empty.
UsbDevices::Device findAgain(ReaderRun& run, const UsbDevice& lost, const std::string& parameters);

/// For a device that cannot be opened: a connection may have been made long ago, before the device was plugged in
/// somewhere else. Null when it is not plugged in, or where it was.
UsbDevices::Device findMoved(const UsbDevice& device);

}  // namespace kiv
