#pragma once
#include "transports/usb/connections/Usb1StackFactory.h"

namespace kiv {

extern const Usb1ConnectionKind kPrinterPrint, kPrinterBidi, kPrinterAlert, kPrinterNpaWrapPrint,
    kPrinterNpaBidi, kBpdScannerBidi, kCpdScannerBidi, kHidAlert;

}  // namespace kiv
