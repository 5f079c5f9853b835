/*
 * Loads letters from a font file through FreeType, as one-bit masks or as outlines, and converts
 * the font's measures to pixels. The constructor gives the face a transform for any angle but
 * zero. Outlines and masks at odd angles go through it, whereas masks at quarter turns are loaded
 * upright and have their pixels turned afterwards.
 */
#include "platform/gui/raster/loaded/Letters.h"

#include <cmath>
#include <numbers>

#include "platform/gui/raster/loaded/FreeType.h"

#include FT_FREETYPE_H
#include FT_TRUETYPE_TABLES_H

namespace platform::raster {
namespace {

/// By a quarter, against the clock.
void turn(Typeface::Drawn& drawn) {
  auto& [mask, offset, advance] = drawn.letter;
  // A copy, because the mask's size is replaced before the offset needs the old width.
  const auto [width, height] = mask.size;
  const int pitch = (height + 7) / 8;
  std::vector<uint8_t> bits(static_cast<size_t>(pitch) * width);
  // The rightmost column becomes the top row. The highest bit of a byte is its leftmost pixel, in
  // both the old and the new rows.
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++)
      if (drawn.bits[y * mask.pitch + x / 8] & 0x80 >> x % 8)
        bits[(width - 1 - x) * pitch + y / 8] |= static_cast<uint8_t>(0x80 >> y % 8);
  drawn.bits = std::move(bits);
  mask = {nullptr, pitch, {height, width}};
  // The old upper right corner becomes the upper left one: offset (1, -7) with width 5 turns into
  // (-7, -6).
  offset = {offset.y, -offset.x - width};
}

class FreeTypeface : public Typeface {
public:
  FreeTypeface(const char* file, int size, int angle) : size_(size), angle_(angle) {
    check(FT_New_Face(freeType(), file, 0, &face_), file);
    // A width of 0 tells FreeType to use the height for both.
    check(FT_Set_Pixel_Sizes(face_, 0, size), file);
    if (angle == 0) return;
    // The angle counts in tenths of a degree: 900 gives half of pi.
    const double turn = angle * std::numbers::pi / 1800;
    const FT_Fixed cosine = std::lround(std::cos(turn) * 0x10000),
                   sine = std::lround(std::sin(turn) * 0x10000);
    // In 16.16 fixed point. FreeType's y points up, so a positive angle turns against the clock:
    // at 900 the point (1, 0) goes to (0, 1).
    FT_Matrix matrix = {cosine, -sine, sine, cosine};
    FT_Set_Transform(face_, &matrix, nullptr);
  }
  ~FreeTypeface() override { FT_Done_Face(face_); }

  Font::Metrics metrics() const override {
    const auto& os2 = *static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face_, FT_SFNT_OS2));
    const auto& head = *static_cast<const TT_Header*>(FT_Get_Sfnt_Table(face_, FT_SFNT_HEAD));
    Font::Metrics metrics;
    metrics.size = size_;
    metrics.ascent = static_cast<int>(std::ceil(pixels(os2.usWinAscent)));
    metrics.descent = static_cast<int>(std::ceil(pixels(os2.usWinDescent)));
    metrics.internalLeading = metrics.height() - size_;
    // Subtracted in font units and rounded once; a font lower than its own ascent and descent gets
    // 0.
    metrics.externalLeading = std::max(0, rounded(face_->height - os2.usWinAscent - os2.usWinDescent));
    metrics.meanWidth = rounded(os2.xAvgCharWidth);
    metrics.greatestWidth = rounded(face_->max_advance_width);
    metrics.weight = os2.usWeightClass;
    metrics.italic = (face_->style_flags & FT_STYLE_FLAG_ITALIC) != 0;
    metrics.fixedWidth = FT_IS_FIXED_WIDTH(face_) != 0;
    // The font says where the middle of the underline is.
    metrics.underline = std::max(1, -rounded(face_->underline_position + face_->underline_thickness / 2));
    // Heights grow upwards in the font and downwards here, so a line above the baseline comes out
    // negative.
    metrics.strikeOut = -rounded(os2.yStrikeoutPosition);
    metrics.lineThickness = std::max(1, rounded(face_->underline_thickness));
    // A 16.16 number: 98304 is revision 1.5.
    metrics.revision = static_cast<double>(head.Font_Revision) / 65536;
    metrics.first = os2.usFirstCharIndex;
    metrics.last = os2.usLastCharIndex;
    return metrics;
  }

  Drawn draw(char16_t character) override {
    // Small letters have pixels chosen by hand: they lie as they stand.
    const bool isQuarter = angle_ % 900 == 0;
    load(character, FT_LOAD_RENDER | (isQuarter ? FT_LOAD_IGNORE_TRANSFORM : 0));
    const FT_GlyphSlot slot = face_->glyph;
    const FT_Bitmap& bitmap = slot->bitmap;
    Drawn drawn;
    // Copied, since the next letter loaded overwrites the slot.
    drawn.bits.assign(bitmap.buffer, bitmap.buffer + bitmap.rows * bitmap.pitch);
    drawn.letter.mask = {
        nullptr, bitmap.pitch, {static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)}};
    drawn.letter.offset = {slot->bitmap_left, -slot->bitmap_top};
    // That of the slot itself is turned with the letter.
    drawn.letter.advance = static_cast<int>(slot->metrics.horiAdvance + 32) >> 6;
    // The mask with 3 also brings negative and full turns into range: -900 gives -1 & 3 = 3 turns,
    // 3600 gives none.
    for (int quarter = isQuarter ? angle_ / 900 & 3 : 0; quarter > 0; quarter--) turn(drawn);
    return drawn;
  }

  Steps outline(char16_t character) override {
    // Without this flag a bitmap embedded in the font could come instead of an outline.
    load(character, FT_LOAD_NO_BITMAP);
    // The pen stands on a pixel's upper left corner, whole coordinates on its middle.
    return stepsOf(face_->glyph->outline, [](const FT_Vector& point) {
      // From 64ths to 16ths, with y turned downwards and half a pixel, 8, taken off: (64, 64)
      // becomes (8, -24).
      return Point{static_cast<int>(std::lround(point.x / double{kFiner})) - 8,
                   static_cast<int>(std::lround(-point.y / double{kFiner})) - 8};
    });
  }

private:
  void load(char16_t character, int how) {
    // The mono target makes rendered masks one bit per pixel, which turn() relies on.
    check(FT_Load_Char(face_, character, how | FT_LOAD_TARGET_MONO), "a letter cannot be drawn");
  }
  // At size 16 and 2048 units to the em, 1024 units are 8 pixels.
  double pixels(int units) const { return static_cast<double>(units) * size_ / face_->units_per_EM; }
  int rounded(int units) const { return static_cast<int>(std::lround(pixels(units))); }

  const int size_, angle_;
  FT_Face face_;
};

}  // namespace

std::unique_ptr<Typeface> openTypeface(const char* file, int size, int angle) {
  return std::make_unique<FreeTypeface>(file, size, angle);
}

}  // namespace platform::raster
