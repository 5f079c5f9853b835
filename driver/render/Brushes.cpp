/*
 * Turns colours, hatches and small bitmaps into 32 x 32 patterns of ink and white for printing in
 * one ink. A colour becomes a grey in getGrey, and isInk compares that with a threshold that
 * depends on the dot's place, so a grey ends up as a share of white dots. makeBrush chooses
 * between mixed colour, hatch and bitmap, while DrvDitherColor goes the way of the mixed colour
 * and hands out its dots alone.
 */
#include "driver/render/Brushes.h"

#include <algorithm>
#include <cstring>
#include <string_view>

#include "driver/device/Pdev.h"
#include "driver/journal/Font.h"

namespace kiv {
namespace {

constexpr int kSide = 32, kDevicePattern = 8;

/// From 0 to 255: the dots of a 16 x 16 cell, in an order that keeps them as far apart as can be.
constexpr int getThreshold(int x, int y) {
  int threshold = 0;
  // The lowest bits of x and y end up highest in the result, so neighbours differ the most: (0, 0)
  // gives 0, (1, 0) 128, (1, 1) 64 and (0, 1) 192.
  for (int bit = 0; bit < 4; ++bit) {
    const int a = x >> bit & 1, b = y >> bit & 1;
    threshold = threshold << 2 | (a ^ b) << 1 | b;
  }
  return threshold;
}

bool isInk(int grey, int x, int y) {
  // Threshold 0 is not above grey 0, so black needs its own test to become full ink. Grey 255 is
  // below no threshold and stays white; 109 leaves 110 of 256 dots white.
  return grey == 0 || grey < getThreshold(x % 16, y % 16);
}

/// `isWhite` says it for a dot.
template <class Question>
DotPattern makePattern(Question isWhite) {
  DotPattern pattern{};
  for (int y = 0; y < kSide; ++y)
    for (int x = 0; x < kSide; ++x)
      if (isWhite(x, y)) pattern[y][x / 8] |= 0x80 >> x % 8;
  return pattern;
}

bool isWhiteIn(const DotPattern& pattern, int x, int y) {
  return pattern[y][x / 8] & 0x80 >> x % 8;
}

DotPattern mixDots(int grey) {
  return makePattern([=](int x, int y) { return !isInk(grey, x, y); });
}

/// Patterns of 8 x 8 are meant for 300 dots to the inch, where they can be seen.
DotPattern ExpandPattern(const DotPattern& pattern, int factor) {
  // Only the upper left 8 x 8 dots are read. With factor 2 each becomes 2 x 2, and the resulting
  // 16 repeat.
  return makePattern([&](int x, int y) {
    return isWhiteIn(pattern, x / factor % kDevicePattern, y / factor % kDevicePattern);
  });
}

const unsigned char* rowOf(const SURFOBJ& bitmap, LONG y) {
  // lDelta is negative for a bitmap stored bottom up, so the offset has to be signed.
  return static_cast<const unsigned char*>(bitmap.pvScan0) + ptrdiff_t{bitmap.lDelta} * y;
}

/// As it lies there: a colour, or its place in the table.
ULONG readPixel(const SURFOBJ& bitmap, LONG x, LONG y) {
  const unsigned char* row = rowOf(bitmap, y);
  switch (bitmap.iBitmapFormat) {
    case BMF_1BPP:
      return row[x / 8] >> (7 - x % 8) & 1;
    case BMF_4BPP:
      return row[x / 2] >> (x % 2 ? 0 : 4) & 0xF;
    case BMF_8BPP:
      return row[x];
    case BMF_16BPP:
      return row[2 * x] | row[2 * x + 1] << 8;
    case BMF_24BPP:
      return row[3 * x] | row[3 * x + 1] << 8 | row[3 * x + 2] << 16;
    // 32 bits, of which the fourth byte is left out. isReadable keeps the compressed formats from
    // getting here.
    default:
      return row[4 * x] | row[4 * x + 1] << 8 | row[4 * x + 2] << 16;
  }
}

DotPattern mixDots(const SURFOBJ& bitmap, XLATEOBJ* colours) {
  return makePattern([&](int x, int y) {
    const ULONG pixel = readPixel(bitmap, x % bitmap.sizlBitmap.cx, y % bitmap.sizlBitmap.cy);
    return !isInk(getGrey(colours ? XLATEOBJ_iXlate(colours, pixel) : pixel), x, y);
  });
}

DotPattern fitToDevice(const DotPattern& dots, const SURFOBJ& bitmap, int resolution) {
  const bool isSmall = bitmap.sizlBitmap.cx == kDevicePattern && bitmap.sizlBitmap.cy == kDevicePattern;
  return isSmall ? ExpandPattern(dots, resolution / 300) : dots;
}

bool isReadable(const SURFOBJ& bitmap) {
  return bitmap.iBitmapFormat >= BMF_1BPP && bitmap.iBitmapFormat <= BMF_32BPP && bitmap.sizlBitmap.cx > 0 &&
         bitmap.sizlBitmap.cy > 0;
}

}  // namespace

int getGrey(ULONG colour) {
  // The weights add up to 16, so light is 255 at most and the search below ends at the last point.
  // Pure red gives 79, which the curve turns into 54 + 15 * 55 / 64 = 66.
  const ULONG light = (5 * GetRValue(colour) + 9 * GetGValue(colour) + 2 * GetBValue(colour)) / 16;
  // Ink spreads, so what lies between is printed a little darker than it is.
  constexpr ULONG kCurve[][2] = {{0, 0}, {64, 54}, {128, 109}, {192, 166}, {255, 255}};
  const auto* end = kCurve + 1;
  while (light > (*end)[0]) ++end;
  const auto& [x0, y0] = end[-1];
  const auto& [x1, y1] = end[0];
  return static_cast<int>(y0 + (light - x0) * (y1 - y0) / (x1 - x0));
}

std::optional<RealizedBrush> makeBrush(int resolution, const SURFOBJ* pattern, XLATEOBJ* colours,
                                       ULONG hatch) {
  RealizedBrush made{};
  if (hatch & RB_DITHERCOLOR) {
    const int grey = getGrey(hatch & 0xFFFFFF);
    made.kind = RealizedBrush::kSolid;
    made.code = static_cast<WORD>(grey);
    made.deviceDots = made.dots = mixDots(grey);
  } else if (hatch < HS_DDI_MAX) {
    // The dots stay zero, as the code says which hatch it is: 515 for hatch 3. Greys end at 255
    // and the pattern has 256, so the codes cannot be confused.
    made.kind = RealizedBrush::kHatch;
    made.code = static_cast<WORD>(RealizedBrush::kHatchCode + hatch);
  } else if (pattern && isReadable(*pattern)) {
    made.kind = RealizedBrush::kPattern;
    made.code = RealizedBrush::kPatternCode;
    made.dots = mixDots(*pattern, colours);
    made.deviceDots = fitToDevice(made.dots, *pattern, resolution);
  } else {
    return {};
  }
  return made;
}

ULONG WINAPI DrvDitherColor(DHPDEV device, ULONG, ULONG colour, ULONG* pattern) {
  constexpr ULONG kIsMixed = 1, kFailed = 2;
  if (!PDEV::from(device) || !pattern) return kFailed;
  const DotPattern dots = mixDots(getGrey(colour));
  // Writes 32 rows of 4 bytes, so the caller's buffer must hold 128.
  std::memcpy(pattern, &dots, sizeof dots);
  return kIsMixed;
}

ULONG WINAPI DrvGetGlyphMode(DHPDEV, FONTOBJ* font) {
  constexpr ULONG kBitmaps = 1, kOutlines = 2;
  // These two have so many strokes that their outlines take longer than their dots.
  constexpr std::u16string_view kBitmapFonts[] = {u"仿宋_GB2312", u"楷体_GB2312"};
  // Without a font the name is empty, which is not in the list, so the answer is outlines.
  const std::u16string family = font ? journal::familyOf(font) : u"";
  return std::ranges::find(kBitmapFonts, family) != std::end(kBitmapFonts) ? kBitmaps : kOutlines;
}

}  // namespace kiv
