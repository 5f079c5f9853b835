#pragma once
#include "framework/base/Guarded.h"
#include "transports/common/Reader.h"
#include "transports/usb/search/UsbDevices.h"

namespace kiv {

/// Searches for a device that a read thread has lost. Null when it is not plugged in, another unit is where it was, or
/// the thread is asked to end meanwhile. The parameters say what to look for; all when empty.
UsbDevices::Device findAgain(ReaderRun& run, const UsbDevice& lost, const std::string& parameters);

/// A thread that was given up may still search when its connection has gone, and a search uses the whole transport. So
/// the transport's end comes after those that are under way, and findAgain finds nothing from then on.
void endFinding();
/// For the next start.
void allowFinding();

/// Opens a connection that may be older than the last time its device was plugged in: when nothing is at the
/// device's path, or another unit at its port, it looks for what has the handle now. Answers 0 or a Win32 code.
int openWhereItIs(Guarded<UsbDevices::Device>& device, const std::function<int()>& open);

}  // namespace kiv
