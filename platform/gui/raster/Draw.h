#pragma once
#include <array>
#include <span>

#include "platform/gui/raster/Pixels.h"
#include "platform/gui/raster/Region.h"

namespace platform::raster {

/// A picture and the part of it that may be drawn on. What a region holds beyond the picture's borders does not
/// count, so a drawing may lie anywhere.
struct Canvas {
  Pixels pixels;
  const Region& clip;
};

/// What becomes of a pixel, from the brush's colour P, the source's S and what stands there, D. It is the table of
/// truth itself: bit 4P + 2S + D of the code is the answer, so all 256 codes are operations. Documented raster
/// operations have it in bits 16 to 23.
enum class Operation : uint8_t {
  kBlack = 0x00,
  kInvert = 0x55,
  kXorBrush = 0x5A,
  kXorSource = 0x66,
  kAndSource = 0x88,
  kNothing = 0xAA,
  kSource = 0xCC,
  kOrSource = 0xEE,
  kBrush = 0xF0,
  kWhite = 0xFF,
};

/// One colour, or a pattern of 8 × 8 that repeats itself.
class Brush {
public:
  using Pattern = std::array<Colour, 64>;

  Brush(Colour colour = 0) : isPlain_(true) { pattern_.fill(colour); }
  /// The pattern's first pixel comes to lie on the origin.
  explicit Brush(const Pattern& pattern, Point origin = {}) : pattern_(pattern), origin_(origin) {}

  bool isPlain() const { return isPlain_; }
  Colour at(Point point) const {
    return pattern_[((point.y - origin_.y) & 7) * 8 + ((point.x - origin_.x) & 7)];
  }

private:
  Pattern pattern_;
  Point origin_;
  bool isPlain_ = false;
};

PLATFORM_INNER void fill(const Canvas& to, const Rect& area, const Brush& brush,
                         Operation operation = Operation::kBrush);

/// Fills the area from the source, whose pixel `corner` comes to lie on the area's upper left one. Where the source
/// has no pixel nothing is drawn. Both may lie in the same memory and overlap. Colours are converted on the way; a
/// picture with a table takes its nearest entry.
PLATFORM_INNER void copy(const Canvas& to, const Rect& area, const Pixels& from, Point corner = {},
                         Operation operation = Operation::kSource, const Brush& brush = {});

/// What becomes of pixels that have no place of their own in a smaller picture.
enum class Shrinking : uint8_t {
  kDrop,       ///< They go: no colour arises that was not there, so a key colour stays exact.
  kMix,        ///< The mean of all that fall together. Also smooths what grows.
  kKeepBlack,  ///< For pictures of 1 bit: black when one of them is; others drop them.
  kKeepWhite,  ///< Likewise for white.
};

/// Like copy, the source's part made as large as the area. A `part` whose right border lies left of its left one is
/// mirrored, and upside down likewise.
PLATFORM_INNER void stretch(const Canvas& to, const Rect& area, const Pixels& from, const Rect& part,
                            Shrinking shrinking = Shrinking::kDrop, Operation operation = Operation::kSource,
                            const Brush& brush = {});

/// A line one pixel wide, and how far it has come in its dashes.
struct Pen {
  Brush brush;
  Operation operation = Operation::kBrush;
  /// Lengths in pixels, drawn and left out in turn, for ever. Without any the line is whole.
  std::span<const int> dashes = {};
  /// Pixels drawn or left out so far: the dashes run on from one line to the next.
  int64_t walked = 0;
};

/// Draws from the first point up to, but without the last: lines that follow each other never touch a pixel twice,
/// even where they change colours by XOR. The same two points give the same pixels in both directions.
PLATFORM_INNER void line(const Canvas& to, Point from, Point end, Pen& pen);

/// One bit a pixel, the leftmost in the highest, rows from the top down: a letter, a check mark, a cursor.
struct Mask {
  const uint8_t* bits = nullptr;
  int pitch = 0;
  Size size;
};

/// Fills where the mask has a bit set.
PLATFORM_INNER void stamp(const Canvas& to, Point corner, const Mask& mask, const Brush& brush,
                          Operation operation = Operation::kBrush);

}  // namespace platform::raster
