/*
 * Copies pixels from one context to another, or from a program's memory to a context, stretched,
 * mirrored and combined as asked. The calls turn their coordinates into ordered rectangles and
 * gather a Source; then they lock the target, and the local copy fits two-colour pixels to it and
 * passes everything to State::copy. BitBlt is a StretchBlt with equal sizes, and StretchBlt
 * becomes PatBlt when the operation ignores the source.
 */
#include <cstdlib>

#include "platform/gui/gdi/Codes.h"
#include "platform/gui/gdi/Context.h"
#include "platform/gui/gdi/Dib.h"

using namespace platform;
using namespace platform::gdi;

namespace {

/// Its table of truth is the same for both values of the source.
bool needsSource(raster::Operation operation) {
  // Bits 2, 3, 6 and 7 of the table hold the results for a source of 1, bits 0, 1, 4 and 5 those
  // for 0. PATCOPY's 0xF0 gives 0x30 on both sides; SRCCOPY's 0xCC gives 0x33 and 0.
  const auto code = static_cast<unsigned>(operation);
  return (code >> 2 & 0x33) != (code & 0x33);
}

/// From x and width, also when that is negative.
RECT rectOf(int64_t x, int64_t y, int64_t width, int64_t height) {
  // The sums are made in 64 bits and cut to the range of LONG only here, so a large x with a large
  // width does not wrap round.
  auto limited = [](int64_t value) {
    return static_cast<LONG>(std::clamp<int64_t>(value, INT_MIN, INT_MAX));
  };
  // An x of 10 with a width of -4 gives 6 to 10. The direction is lost by this, so callers work
  // out the mirroring from the signs.
  return {limited(std::min(x, x + width)), limited(std::min(y, y + height)), limited(std::max(x, x + width)),
          limited(std::max(y, y + height))};
}

// The pixels are only a view. The surface is null when they lie in the program's memory, which
// then has to last for the call.
struct Source {
  std::shared_ptr<Surface> surface;  // keeps the pixels
  raster::Pixels pixels;
  raster::Rect part;
  bool isTwoColour = false;
  raster::Colour paper = 0;
};

/// The context is not locked while it is copied from: two threads might copy to and fro.
std::optional<Source> sourceOf(HDC handle, const RECT& part) {
  ContextInUse context(handle);
  if (!context) return {};
  const auto& surface = context->surface();
  if (!surface->pixels()) return fail<std::optional<Source>>(ERROR_NOT_SUPPORTED);
  return Source{surface, *surface->pixels(), context->toSurface(part), context->isTwoColour(),
                colourOf(context->paperColour)};
}

/// 1 for all pixels of the part that have the paper's colour.
raster::Picture inTwoColours(const Source& source) {
  // Only what really lies in the source is converted. The picture is at least one pixel wide and
  // high, even when nothing is left to convert.
  const raster::Rect part = source.part & source.pixels.area();
  raster::Picture picture({std::max(part.width(), 1), std::max(part.height(), 1)}, raster::Format::k1,
                          {0, 0xFFFFFF});
  // The highest bit of a byte is its leftmost pixel: x = 10 sets 0x20 in byte 1. The top byte of a
  // colour does not count in the comparison.
  for (int y = 0; y < part.height(); ++y)
    for (int x = 0; x < part.width(); ++x)
      if ((source.pixels.at(part.corner() + raster::Point{x, y}) & 0xFFFFFF) == source.paper)
        picture.pixels().row(y)[x / 8] |= std::byte{0x80} >> x % 8;
  return picture;
}

struct Mirrored {
  bool isAcross, isUpright;
};

// The target must be locked by the caller, and the part must still have its edges in order.
void copy(State& to, const RECT& area, Source source, Mirrored mirrored, raster::Operation operation) {
  const raster::Colour inkAndPaper[] = {colourOf(to.textColour), colourOf(to.paperColour)};
  // Declared out here because the source's pixels point into it until the copying is done.
  std::optional<raster::Picture> converted;
  // Going to colours, 0 becomes the target's text colour and 1 its paper colour. The other way
  // round, it is the source's paper colour that decides.
  if (source.isTwoColour && !to.isTwoColour()) source.pixels.colours = inkAndPaper;
  if (!source.isTwoColour && to.isTwoColour()) {
    converted = inTwoColours(source);
    source.pixels = converted->pixels();
    // The converted picture begins at the first pixel that exists, so the part moves along: 3 to 7
    // becomes 0 to 4, while -2 to 6 stays, as its first pixel was at 0 already.
    const raster::Point corner{std::max(source.part.left, 0), std::max(source.part.top, 0)};
    source.part = source.part + (raster::Point{} - corner);
  }
  // Mirroring is passed on as edges that have changed places. It comes after the conversion, which
  // counts from left to right and from top to bottom.
  if (mirrored.isAcross) std::swap(source.part.left, source.part.right);
  if (mirrored.isUpright) std::swap(source.part.top, source.part.bottom);
  to.copy({.area = to.toSurface(area),
           .source = source.pixels,
           .part = source.part,
           .shrinking = shrinkingOf(to.stretchMode),
           .operation = operation,
           .fill = to.fillOf(*to.brush).value_or(Fill{}),
           .adjustment = to.adjustment ? &*to.adjustment : nullptr});
}

}  // namespace

BOOL WINAPI PatBlt(HDC handle, int x, int y, int width, int height, DWORD operation) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  context->fill(context->toSurface(rectOf(x, y, width, height)), *context->brush, operationOf(operation));
  return TRUE;
}

BOOL WINAPI BitBlt(HDC to, int x, int y, int width, int height, HDC from, int fromX, int fromY,
                   DWORD operation) {
  return StretchBlt(to, x, y, width, height, from, fromX, fromY, width, height, operation);
}

int WINAPI SetStretchBltMode(HDC handle, int mode) {
  // No mode is 0, so 0 can stand for failure.
  if (mode < BLACKONWHITE || mode > HALFTONE) return fail(ERROR_INVALID_PARAMETER, 0);
  return exchange(handle, &State::stretchMode, mode, 0);
}

BOOL WINAPI SetColorAdjustment(HDC handle, const COLORADJUSTMENT* adjustment) {
  if (!adjustment || adjustment->caSize != sizeof *adjustment) return fail(ERROR_INVALID_PARAMETER);
  ContextInUse context(handle);
  if (!context) return FALSE;
  context->adjustment = *adjustment;
  return TRUE;
}

BOOL WINAPI StretchBlt(HDC to, int x, int y, int width, int height, HDC from, int fromX, int fromY,
                       int fromWidth, int fromHeight, DWORD operation) {
  // Decided before the source is looked at, so it may be null for operations such as PATCOPY.
  if (!needsSource(operationOf(operation))) return PatBlt(to, x, y, width, height, operation);
  // The source's lock is given up again before the target is locked. So a context can be copied
  // onto itself, and two threads copying in opposite directions do not wait for each other.
  auto source = sourceOf(from, rectOf(fromX, fromY, fromWidth, fromHeight));
  ContextInUse context(to);
  if (!source || !context) return FALSE;
  // Two negative sizes cancel out: only when the signs differ is the picture mirrored.
  copy(*context, rectOf(x, y, width, height), std::move(*source),
       {(width < 0) != (fromWidth < 0), (height < 0) != (fromHeight < 0)}, operationOf(operation));
  return TRUE;
}

int WINAPI StretchDIBits(HDC to, int x, int y, int width, int height, int fromX, int fromY, int fromWidth,
                         int fromHeight, LPCVOID bits, const BITMAPINFO* info, UINT usage, DWORD operation) {
  auto dib = Dib::read(info, usage);
  if (!dib || !bits) return 0;
  auto part = rectOf(fromX, fromY, fromWidth, fromHeight);
  const int rows = dib->size().height;
  // Rows of such a picture are counted from the bottom, but Pixels counts from the top: of 10
  // rows, 2 to 5 become 5 to 8. The pair takes both old values before either is overwritten.
  if (dib->isBottomUp()) std::tie(part.top, part.bottom) = std::pair(rows - part.bottom, rows - part.top);
  Source source{nullptr,
                dib->over(static_cast<std::byte*>(const_cast<void*>(bits))),
                {part.left, part.top, part.right, part.bottom}};
  ContextInUse context(to);
  if (!context) return 0;
  copy(*context, rectOf(x, y, width, height), std::move(source),
       {(width < 0) != (fromWidth < 0), (height < 0) != (fromHeight < 0)}, operationOf(operation));
  return rows;
}

int WINAPI SetDIBitsToDevice(HDC to, int x, int y, DWORD width, DWORD height, int fromX, int fromY,
                             UINT firstRow, UINT rows, LPCVOID bits, const BITMAPINFO* info, UINT usage) {
  const auto dib = Dib::read(info, usage);
  if (!dib || !bits) return 0;
  const int all = dib->size().height;
  // Past this check at least one row remains from first on, so the subtraction below cannot wrap
  // round.
  if (firstRow >= static_cast<UINT>(all)) return fail(ERROR_INVALID_PARAMETER, 0);
  const int first = static_cast<int>(firstRow), count = static_cast<int>(std::min<UINT>(rows, all - first));
  // Where the given rows lie in the whole picture, and what is wanted of it, from the top.
  const int given = dib->isBottomUp() ? all - first - count : first;
  // Keeps an unsigned length within int.
  const auto most = [](DWORD length) { return static_cast<int>(std::min<DWORD>(length, INT_MAX / 4)); };
  // With 10 rows from the bottom up, fromY 2 and height 3 want rows 5 to 8 from the top. If
  // firstRow is 4 and rows is 3, those given are 3 to 6, so only row 5 is drawn, which is row 2 of
  // the given ones.
  const int64_t wanted = dib->isBottomUp() ? int64_t{all} - fromY - most(height) : fromY;
  const int64_t top = std::max<int64_t>(wanted, given),
                bottom = std::min<int64_t>(wanted + most(height), given + count);
  const int64_t left = std::max(fromX, 0),
                right = std::min<int64_t>(int64_t{fromX} + most(width), dib->size().width);
  ContextInUse context(to);
  if (!context) return 0;
  // The rows were taken in, so they count even when none of them is wanted.
  if (top >= bottom || left >= right) return count;
  const Source source{nullptr,
                      dib->over(static_cast<std::byte*>(const_cast<void*>(bits)), count),
                      {static_cast<int>(left), static_cast<int>(top - given), static_cast<int>(right),
                       static_cast<int>(bottom - given)}};
  // What was cut off at the left or top moves the target by as much: a fromX of -2 begins at x +
  // 2. Both sizes are equal, so nothing is stretched.
  copy(*context, rectOf(x + left - fromX, y + top - wanted, right - left, bottom - top), source, {},
       raster::Operation::kSource);
  return count;
}
