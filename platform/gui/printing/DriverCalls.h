#pragma once
#include "platform/gui/gdi/PictureSurface.h"
#include "platform/gui/printing/Driver.h"
#include "platform/gui/printing/Surfaces.h"

namespace platform::printing {

class BrushObject;

/// Draws on a driver's surface. What the driver has hooked becomes its functions' calls:
///
///   fill                   DrvBitBlt
///   copy                   DrvCopyBits, DrvStretchBlt, DrvStretchBltROP
///   draw                   DrvFillPath, DrvStrokePath, DrvStrokeAndFillPath
///   write                  DrvTextOut
///
/// All else is drawn into the surface's bits, if it has some.
class DriverCalls : public gdi::Surface {
public:
  /// `styleStep`: see gdi::Surface.
  DriverCalls(const Driver& driver, std::shared_ptr<SurfaceObject> surface, int styleStep)
      : driver_(driver), surface_(std::move(surface)), styleStep_(styleStep) {}

  SURFOBJ* record() const { return &surface_->record; }
  bool isBanding() const { return surface_->isBanding; }

  /// Those of the page are asked for.
  int capability(int) const override { return 0; }
  void fill(const raster::Region& clip, const raster::Rect& area, const gdi::Fill& fill,
            raster::Operation operation) override;
  void copy(const raster::Region& clip, const gdi::Copy& copy) override;
  void draw(const raster::Region& clip, const gdi::Shape& shape) override;
  void write(const raster::Region& clip, const gdi::TextRun& text) override;

private:
  class Clip;
  class Brush;
  void copyUpright(const raster::Region& clip, const gdi::Copy& copy);
  raster::Rect area() const;
  template <class Function>
  Function* hooked(FLONG hook, ULONG index) const {
    return surface_->hooks & hook ? driver_.find<Function>(index) : nullptr;
  }

  const Driver& driver_;
  const std::shared_ptr<SurfaceObject> surface_;
  const int styleStep_;
  std::shared_ptr<BrushObject> lastPattern_;
  /// The last clip region of several rectangles; drivers know it by its number.
  raster::Region lastClip_;
  ULONG clipId_ = 0;
};

}  // namespace platform::printing
