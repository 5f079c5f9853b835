/*
 * Turns the styles, widths and colours of programs into pens that hold a brush, dashes and the
 * forms of ends and corners. CreatePen goes by a LOGPEN, where the width alone decides whether the
 * line is geometric; ExtCreatePen says so in its style and checks more. Both work out the dashes
 * once, when the pen is made, and no dashes mean an unbroken line.
 */
#include <numeric>

#include "platform/gui/gdi/Codes.h"
#include "platform/gui/gdi/Objects.h"

namespace platform::gdi {
namespace {

/// In dots, or in widths of a geometric line.
std::vector<int> dashesOf(DWORD style) {
  switch (style & PS_STYLE_MASK) {
    case PS_DASH:
      return {6, 2};
    case PS_DOT:
    case PS_ALTERNATE:
      return {1, 1};
    case PS_DASHDOT:
      return {3, 2, 1, 2};
    case PS_DASHDOTDOT:
      return {3, 1, 1, 1, 1, 1};
    default:
      return {};
  }
}

std::vector<int> dashesOf(DWORD style, int width, std::span<const DWORD> lengths) {
  if ((style & PS_STYLE_MASK) == PS_USERSTYLE) {
    std::vector<int> dashes;
    // The limit keeps the sum of the at most 16 lengths that ExtCreatePen lets through far within
    // an int. They are not multiplied by the width, unlike those of the fixed styles.
    for (DWORD length : lengths) dashes.push_back(static_cast<int>(std::min<DWORD>(length, 0x7FFF)));
    // Lengths that are all 0 give an unbroken line.
    return std::accumulate(dashes.begin(), dashes.end(), 0) > 0 ? dashes : std::vector<int>();
  }
  auto dashes = dashesOf(style);
  // PS_DASH at a width of 5 becomes 30 pixels drawn and 10 left out.
  if (style & PS_GEOMETRIC)
    for (int& length : dashes) length *= width;
  return dashes;
}

std::shared_ptr<const Brush> inkOf(const LOGPEN& pen) {
  // A null pen is one whose brush is BS_NULL.
  return std::make_shared<Brush>(LOGBRUSH{pen.lopnStyle == PS_NULL ? BS_NULL : BS_SOLID, pen.lopnColor, 0});
}

}  // namespace

// Wider than 1, the line is geometric and loses its dashes, whatever its style.
Pen::Pen(const LOGPEN& description)
    : description(description),
      brush(inkOf(description)),
      dashes(description.lopnWidth.x > 1 ? std::vector<int>() : dashesOf(description.lopnStyle)),
      isGeometric(description.lopnWidth.x > 1) {}

// The description is the first member, so it reads the colour before the next one moves the brush
// away. Dividing by the lowest bit of a mask makes small numbers of the style: PS_ENDCAP_FLAT,
// 0x200, gives 2.
Pen::Pen(DWORD style, int width, std::shared_ptr<const Brush> brush, std::span<const DWORD> lengths)
    : description{style & PS_STYLE_MASK, {width, 0}, brush->description.lbColor},
      brush(std::move(brush)),
      dashes(dashesOf(style, width, lengths)),
      isGeometric(style & PS_GEOMETRIC),
      end(lineForm<raster::Path::End>((style & PS_ENDCAP_MASK) / PS_ENDCAP_SQUARE)),
      corner(lineForm<raster::Path::Corner>((style & PS_JOIN_MASK) / PS_JOIN_BEVEL)) {}

int Pen::describe(int size, void* to) const {
  return describeBy(description, size, to);
}

}  // namespace platform::gdi

using namespace platform;
using namespace platform::gdi;

HPEN WINAPI CreatePen(int style, int width, COLORREF colour) {
  // PS_INSIDEFRAME lies above PS_NULL and becomes solid here, too.
  if (style < 0 || static_cast<UINT>(style) > PS_NULL) style = PS_SOLID;
  return make<HPEN, Pen>(LOGPEN{static_cast<UINT>(style), {std::max(width, 0), 0}, colour});
}

HPEN WINAPI ExtCreatePen(DWORD style, DWORD width, const LOGBRUSH* description, DWORD styleCount,
                         const DWORD* styles) {
  const bool isGeometric = style & PS_GEOMETRIC;
  const bool hasLengths = (style & PS_STYLE_MASK) == PS_USERSTYLE;
  // Cosmetic lines are at most one dot wide. PS_USERSTYLE needs lengths, and lengths with another
  // style are refused.
  if (!description || width > 0x7FFF || (!isGeometric && width > 1) || styleCount > 16 ||
      hasLengths != (styleCount > 0 && styles))
    return fail<HPEN>(ERROR_INVALID_PARAMETER);
  // Comes before the brush is made, so a null pen does not depend on what the description holds.
  if ((style & PS_STYLE_MASK) == PS_NULL) return CreatePen(PS_NULL, 0, 0);
  std::shared_ptr<const Brush> brush = brushOf(*description);
  if (!brush) return nullptr;
  return make<HPEN, Pen>(style, std::max(static_cast<int>(width), 1), std::move(brush),
                         std::span(styles, styleCount));
}
