#pragma once
// Drawing. A device context (HDC) is where drawing goes, a window's picture, a bitmap or a printer's page, together
// with what it draws with: one pen, brush, font, bitmap and palette are selected in it at any time.
//
// Whoever creates an object deletes it. One that is deleted while it is selected goes when another takes its place; a
// device context that goes lets go of all it has. Handles of what is gone answer FALSE, null or 0, and the last error
// is
// 6. A device context is for one thread at a time, objects may be used by all.

#include "wingdi/bitmaps.h"
#include "wingdi/device.h"
#include "wingdi/objects.h"
#include "wingdi/printing.h"
#include "wingdi/regions.h"
#include "wingdi/shapes.h"
#include "wingdi/text.h"
