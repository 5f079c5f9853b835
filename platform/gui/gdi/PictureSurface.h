#pragma once
#include <utility>

#include "platform/gui/gdi/Surface.h"

namespace platform::gdi {

/// A picture in memory: a bitmap's, or that of a window. Several device contexts may draw on it, on one thread at a
/// time.
class PLATFORM_INNER PictureSurface : public Surface {
public:
  explicit PictureSurface(raster::Picture picture);
  /// In memory that somebody else has made, and that stays as long as it is held.
  PictureSurface(const raster::Pixels& pixels, std::shared_ptr<const void> memory);

  const raster::Pixels& picture() const { return pixels_; }
  /// Around all that was drawn on since the last time somebody asked: the screen shows no more than that.
  raster::Rect takeDrawn() { return std::exchange(drawn_, {}); }

  int capability(int what) const override;
  const raster::Pixels* pixels() const override { return &pixels_; }
  void fill(const raster::Region& clip, const raster::Rect& area, const Fill& fill,
            raster::Operation operation) override;
  void copy(const raster::Region& clip, const Copy& copy) override;
  void draw(const raster::Region& clip, const Shape& shape) override;
  void write(const raster::Region& clip, const TextRun& text) override;

private:
  /// Where to draw, and notes it.
  raster::Canvas canvas(const raster::Region& clip, const raster::Rect& area);

  const std::shared_ptr<const void> memory_;
  const raster::Pixels pixels_;
  raster::Rect drawn_;
};

/// Counts on how far a line has come in its dashes, for surfaces that do not draw it themselves.
void walk(const Shape& shape);

}  // namespace platform::gdi
