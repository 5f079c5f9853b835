#pragma once
#include "platform/gui/gdi/PictureSurface.h"

namespace platform::printing {

/// A printer's bitmap of black and white dots. Other colours are mixed of them: the darker one is, the more dots are
/// black. Letters and thin lines stay sharp: they get the nearer of the two.
class MixedColours : public gdi::PictureSurface {
public:
  using PictureSurface::PictureSurface;

  void fill(const raster::Region& clip, const raster::Rect& area, const gdi::Fill& fill,
            raster::Operation operation) override;
  void copy(const raster::Region& clip, const gdi::Copy& copy) override;
  void draw(const raster::Region& clip, const gdi::Shape& shape) override;
};

}  // namespace platform::printing
