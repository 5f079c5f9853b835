#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "platform/gui/gdi/Surface.h"

namespace platform::printing {

/// A page whose surface holds only a band of it at a time: its drawing is kept, and done again for each band.
class KeptPage : public gdi::Surface {
public:
  void clear() { calls_.clear(); }
  /// On a surface that holds that part of the page.
  void play(gdi::Surface& to, const raster::Rect& band) const;

  /// Those of the page are asked for.
  int capability(int) const override { return 0; }
  void fill(const raster::Region& clip, const raster::Rect& area, const gdi::Fill& fill,
            raster::Operation operation) override;
  void copy(const raster::Region& clip, const gdi::Copy& copy) override;
  void draw(const raster::Region& clip, const gdi::Shape& shape) override;
  void write(const raster::Region& clip, const gdi::TextRun& text) override;

private:
  /// Gets the clip region as it lies on the surface, and by how much all else must be moved.
  using Play = std::function<void(gdi::Surface& to, const raster::Region& clip, raster::Point by)>;
  struct Call {
    /// Neighbours mostly share it.
    std::shared_ptr<const raster::Region> clip;
    /// Around all that is drawn.
    raster::Rect area;
    Play play;
  };
  void keep(const raster::Region& clip, const raster::Rect& area, Play play);

  std::vector<Call> calls_;
};

}  // namespace platform::printing
