#pragma once
// Where the drawing of a device context goes: a picture here, a printer's page in its driver's hands. All that people
// see or print passes through these few calls.
//
// They come with everything resolved that depends on the context: device coordinates, and colours, patterns and fonts
// as they shall appear. Nothing is resolved that a device may do better itself: a font is still a font, an outline a
// path, a stretched picture the original one. Whatever lies outside the clip region stays as it is; the region may be
// larger than the surface.

#include <memory>
#include <optional>
#include <span>
#include <string_view>

#include "platform/gui/raster/Draw.h"
#include "platform/gui/raster/Path.h"

namespace platform::gdi {

class Font;

/// What areas are filled with. Copied freely.
struct Fill {
  raster::Colour colour = 0;
  /// 8 × 8, instead of the colour.
  std::shared_ptr<const raster::Brush::Pattern> pattern = {};
  /// Where the pattern begins.
  raster::Point origin = {};
};

struct Stroke {
  raster::Colour colour = 0;
  /// 1 or less: single pixels, on every device.
  int width = 1;
  /// Lengths drawn and left out in turn, in pixels; empty for a whole line.
  std::span<const int> dashes = {};
  /// Pixels of the dashes that earlier lines have used up. The surface goes on counting.
  int64_t& walked;
};

struct TextRun {
  const Font& font;
  std::u16string_view characters;
  /// On the line that the letters stand on.
  raster::Point start;
  raster::Colour colour = 0;
  /// Filled before the letters are written.
  struct Paper {
    raster::Rect area;
    raster::Colour colour;
  };
  std::optional<Paper> paper = {};
};

class Surface {
public:
  virtual ~Surface() = default;

  /// Answers GetDeviceCaps, by its numbers.
  virtual int capability(int what) const = 0;
  /// What can be read back, to copy it elsewhere: no printer has any.
  virtual std::optional<raster::Pixels> pixels() const { return {}; }

  virtual void fill(const raster::Region& clip, const raster::Rect& area, const Fill& fill,
                    raster::Operation operation) = 0;
  /// The source's part, made as large as the area; mirrored where its borders are swapped.
  virtual void copy(const raster::Region& clip, const raster::Rect& area, const raster::Pixels& source,
                    const raster::Rect& part, raster::Shrinking shrinking, const Fill& fill,
                    raster::Operation operation) = 0;
  /// The inside first, then the line along the path. Either may be missing.
  virtual void draw(const raster::Region& clip, const raster::Path& path, const Fill* inside,
                    const Stroke* outline) = 0;
  virtual void write(const raster::Region& clip, const TextRun& text) = 0;
};

}  // namespace platform::gdi
