#pragma once
// What a printer's graphics driver and the graphics system say to each other. The driver is a library; the system loads
// it for the first device context of such a printer, takes its functions from DrvEnableDriver, and calls them for all
// that programs draw there. The driver draws by calling the system back (Eng...), which never calls the driver's
// functions for that.
//
//   DrvEnablePDEV  DrvCompletePDEV             a device context is made
//     DrvEnableSurface  DrvStartDoc            a document
//       DrvStartPage  drawing  DrvSendPage     a page
//     DrvEndDoc
//   DrvDisableSurface  DrvDisablePDEV          it goes
//
// The system makes all objects that it hands over, such as brushes and clip regions, and they are valid for that call
// only. All calls for a device context come one after the other.

#include "winddi/device.h"
#include "winddi/objects.h"
#include "winddi/services.h"
