#pragma once
// Where the drawing of a device context goes: a picture here, a printer's page in its driver's hands. All that people
// see or print passes through these few calls.
//
// They come with everything resolved that depends on the context: the surface's own coordinates, colours, patterns and
// fonts as they shall appear. Nothing is resolved that a device may do better itself: a font is still a font, an
// outline a path, a stretched picture the original one. What lies outside the clip region stays as it is; the region
// may be larger than the surface.

#include <memory>
#include <optional>
#include <span>
#include <string_view>

#include "platform/gui/raster/Draw.h"
#include "platform/gui/raster/Path.h"
#include "platform/include/wingdi.h"

namespace platform::gdi {

class Font;

/// What areas are filled with.
struct Fill {
  raster::Colour colour = 0;
  /// Instead of the colour.
  std::shared_ptr<const raster::Brush::Pattern> pattern = {};
  /// Where patterns begin, also those that a device mixes its colours of.
  raster::Point origin = {};

  // What the pattern was made from, for devices that make patterns of their own.

  struct Hatch {
    int style;  // HS_
    raster::Colour colour;
    raster::Colour paper;
    /// What lies between the lines stays as it is.
    bool isTransparent;

    bool operator==(const Hatch&) const = default;
  };
  std::optional<Hatch> hatch = {};
  /// Of any size; the pattern has its upper left corner.
  std::shared_ptr<const raster::Picture> picture = {};
};

struct Copy {
  raster::Rect area;
  const raster::Pixels& source;
  /// Becomes as large as the area; mirrored where its borders are swapped.
  raster::Rect part;
  raster::Shrinking shrinking = raster::Shrinking::kDrop;
  raster::Operation operation = raster::Operation::kSource;
  Fill fill = {};
  /// Null: colours stay, as always but for kMix.
  const COLORADJUSTMENT* adjustment = nullptr;
};

struct Stroke {
  Fill fill = {};
  /// Up to 1: single pixels, on every device.
  int width = 1;
  /// Pixels drawn and left out in turn; empty for a whole line.
  std::span<const int> dashes = {};
  /// Of what is left out; nothing: it stays as it is.
  std::optional<raster::Colour> gaps;
  /// How far earlier lines have come in the dashes. The surface counts on.
  int64_t& walked;
  /// It has ends and corners.
  bool isGeometric = false;
  raster::Path::End end = raster::Path::End::kRound;
  raster::Path::Corner corner = raster::Path::Corner::kRound;
  double mitreLimit = 10;
};

struct Shape {
  const raster::Path& path;
  raster::Path::Filling filling = raster::Path::Filling::kAlternate;
  /// Either may be missing. The line is drawn over the inside.
  const Fill* inside = nullptr;
  const Stroke* outline = nullptr;
  raster::Operation operation = raster::Operation::kBrush;
  /// The context's background mode, for devices that fill gaps themselves.
  bool isTransparent = false;
};

struct TextRun {
  std::shared_ptr<const Font> font;
  std::u16string_view characters;
  /// How far the pen goes after each letter. Empty: as far as the font says.
  std::span<const int> advances = {};
  /// On the line that the letters stand on.
  raster::Point start;
  raster::Colour colour = 0;
  /// Filled before the letters are written. Turned ones have none.
  struct Paper {
    raster::Rect area;
    raster::Colour colour;
  };
  std::optional<Paper> paper = {};
  /// Lines under and through the text are not the surface's business.
  bool isUnderlinedByOthers = false;
};

/// How far the pen goes in all.
PLATFORM_INNER int widthOf(const TextRun& text);
/// Around its letters, however slanted they are.
raster::Rect around(const TextRun& text);

class Surface {
public:
  virtual ~Surface() = default;

  /// How many pixels long a dot is in a dashed line.
  virtual int styleStep() const { return 3; }
  /// Answers GetDeviceCaps, by its numbers.
  virtual int capability(int what) const = 0;
  /// What can be copied from here, valid as long as the surface. Null: nothing, as on paper.
  virtual const raster::Pixels* pixels() const { return nullptr; }

  virtual void fill(const raster::Region& clip, const raster::Rect& area, const Fill& fill,
                    raster::Operation operation) = 0;
  virtual void copy(const raster::Region& clip, const Copy& copy) = 0;
  virtual void draw(const raster::Region& clip, const Shape& shape) = 0;
  virtual void write(const raster::Region& clip, const TextRun& text) = 0;

  /// Whether the screen takes up the palettes of contexts on this surface: only a window in front decides about
  /// colours.
  virtual bool isInFront() const { return false; }
  /// The context's program deletes it, and no call is under way.
  virtual void leaves(HDC) {}
  /// It has taken up another one. Other windows want to hear of it.
  virtual void paletteChanged() {}
};

}  // namespace platform::gdi
