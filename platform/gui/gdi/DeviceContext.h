#pragma once
// Device contexts and their objects: the calls of wingdi.h, thin over the raster core. For windows, which open contexts
// on their pictures, and for printer drivers, which open them on pages. Nobody else calls this.
//
// Programs see no more than handles. Each call locks the context that it works on, never for longer than its drawing.

#include <memory>

#include "platform/base/Inner.h"
#include "platform/gui/gdi/PictureSurface.h"
#include "platform/include/wingdi.h"

namespace platform::gdi {

/// A context whose point (0, 0) is `origin` on the surface, and that never draws outside `visible` (in the surface's
/// coordinates): an empty one for a hidden window. Null with the last error when there are too many.
PLATFORM_INNER HDC openContext(std::shared_ptr<Surface> surface, raster::Point origin,
                               raster::Region visible);
/// The window was moved or shaped, or got another picture, while the context is in use. It keeps all that is set and
/// selected.
PLATFORM_INNER void placeContext(HDC context, std::shared_ptr<Surface> surface, raster::Point origin,
                                 raster::Region visible);
/// All that is set and selected becomes as in a new one.
PLATFORM_INNER void restartContext(HDC context);
/// False with the last error 6 when it is gone already.
PLATFORM_INNER bool closeContext(HDC context);

/// Where it draws now; for one in memory its bitmap. Null when it is gone.
PLATFORM_INNER std::shared_ptr<Surface> surfaceOf(HDC context);
/// A copy, for windows that are shaped by it. Nothing, with the last error 6, when it is none.
PLATFORM_INNER std::optional<raster::Region> regionOf(HRGN region);
/// A new handle, as CreateRectRgn makes them.
PLATFORM_INNER HRGN makeRegion(raster::Region region);
/// Programs cannot delete it any more: for brushes and fonts that belong to everybody.
PLATFORM_INNER void makeStock(HGDIOBJ object);

/// Contexts and objects of this process that nobody has deleted.
PLATFORM_INNER long countObjects();

}  // namespace platform::gdi
