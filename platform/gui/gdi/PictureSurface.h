#pragma once
#include <utility>

#include "platform/gui/gdi/Surface.h"

namespace platform::gdi {

/// A picture in memory: a bitmap's, or that of a window. Several device contexts may draw on it, one at a time.
class PLATFORM_INNER PictureSurface : public Surface {
public:
  explicit PictureSurface(raster::Picture picture);

  const raster::Picture& picture() const { return picture_; }
  /// Around all that was drawn on since the last time somebody asked: the screen shows no more than that.
  raster::Rect takeDrawn() { return std::exchange(drawn_, {}); }

  int capability(int what) const override;
  std::optional<raster::Pixels> pixels() const override { return picture_.pixels(); }
  void fill(const raster::Region& clip, const raster::Rect& area, const Fill& fill,
            raster::Operation operation) override;
  void copy(const raster::Region& clip, const raster::Rect& area, const raster::Pixels& source,
            const raster::Rect& part, raster::Shrinking shrinking, const Fill& fill,
            raster::Operation operation) override;
  void draw(const raster::Region& clip, const raster::Path& path, const Fill* inside,
            const Stroke* outline) override;
  void write(const raster::Region& clip, const TextRun& text) override;

private:
  const raster::Picture picture_;
  raster::Rect drawn_;
};

}  // namespace platform::gdi
