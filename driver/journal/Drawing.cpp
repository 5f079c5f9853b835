/*
 * Turns drawing calls into journal records and leaves out states and objects that the player
 * already has. The setters compare with the values that begin() wrote, so begin() has to run on a
 * new page before anything is drawn there. Brushes and thin pens go through select(), which
 * remembers up to 64 of each, while shapes, pictures and texts are written every time. Along the
 * way content_ gathers the bits that tell what is on the page.
 */
#include "driver/journal/Drawing.h"

#include <algorithm>
#include <utility>

#include "driver/journal/StoredBits.h"

namespace kiv::journal {
namespace {

constexpr RECT kNowhere{};  // bounds that nobody looks at
constexpr size_t kMostObjects = 64;

// Operations that give the same on paper as on a screen.
constexpr DWORD kUsualOperations[] = {1, 11, 13, 15, 16};
constexpr DWORD kUsualFillings[] = {0x00, 0xA0, 0xAA, 0xCC, 0xEE, 0xF0, 0xFA, 0xFC, 0xFE, 0xFF};

template <size_t kCount>
bool contains(const DWORD (&values)[kCount], DWORD value) {
  return std::ranges::find(values, value) != std::end(values);
}

}  // namespace

// All nine states are written, changed or not, so the fields and the player agree from here on.
// The objects are forgotten as well, but nextObject_ runs on: a brush that was number 1 on the
// first page may be made again as number 2 on the next.
void Drawing::begin() {
  constexpr DWORD kBaseline = 24;
  content_ = 0;
  backgroundMode_ = fillMode_ = stretchMode_ = 1;
  rasterOperation_ = 13;
  backColour_ = 0xFFFFFF;
  textColour_ = 0;
  brushOrigin_ = {};
  clip_ = {};
  miterLimit_ = 10;
  for (Objects* objects : {&brushes_, &pens_, &font_}) objects->clear();
  write(kSetBackgroundMode, backgroundMode_);
  write(kSetRasterOperation, rasterOperation_);
  write(kSetFillMode, fillMode_);
  write(kSetStretchMode, stretchMode_);
  write(kSetTextAlign, kBaseline);
  write(kSetBackColour, backColour_);
  write(kSetTextColour, textColour_);
  write(kSelectClipRegion, DWORD{0}, kCopy, DWORD{0});
  write(kSetMiterLimit, miterLimit_);
}

// `now` has the new value before the comparison is done, so callers that need the old one must
// look at it first.
void Drawing::set(Type type, DWORD& now, DWORD value) {
  if (std::exchange(now, value) != value) write(type, value);
}

// Only the lowest byte counts. DSTINVERT has 0x55 there, which is not in the list, so it marks the
// page.
void Drawing::noteOperation(DWORD operation) {
  if (!contains(kUsualFillings, operation & 0xFF)) add(kUnusualOperation);
}

void Drawing::setRasterOperation(DWORD operation) {
  // An operation that is set already was noted when it came, and begin() starts with 13, which is
  // a usual one.
  if (operation != rasterOperation_ && !contains(kUsualOperations, operation)) add(kUnusualOperation);
  set(kSetRasterOperation, rasterOperation_, operation);
}

void Drawing::setBackColour(COLORREF colour) {
  if (colour != backColour_) add(contentOf(colour));
  set(kSetBackColour, backColour_, colour);
}

void Drawing::setTextColour(COLORREF colour) {
  if (colour != textColour_) add(contentOf(colour));
  set(kSetTextColour, textColour_, colour);
}

void Drawing::setBrushOrigin(POINT origin) {
  auto isCorner = [](POINT point) { return point.x == 0 && point.y == 0; };
  // The corner is only written when it takes back another origin; other origins are written each
  // time. {3, 0} and then {0, 0} twice make two records.
  if (!isCorner(origin) || !isCorner(brushOrigin_)) write(kSetBrushOrigin, origin);
  brushOrigin_ = origin;
}

void Drawing::setMiterLimit(float limit) {
  if (std::exchange(miterLimit_, limit) != limit) write(kSetMiterLimit, limit);
}

void Drawing::selectBrush(const Brush& brush) {
  if (brush.kind == Brush::kPattern) {
    add(brush.content);
    // Type, size and six fields of 4 bytes each come before the bitmap's header, hence 32. A
    // header of 48 bytes puts the bits at 80.
    constexpr DWORD kRgb = 0, kHead = 32;
    select(brushes_, kMostObjects, brush.kind, brush.key, [&](DWORD index) {
      write(kCreatePatternBrush, index, kRgb, kHead, brush.headerSize, kHead + brush.headerSize,
            brush.bitsSize, brush.bitmap());
    });
    return;
  }
  add(contentOf(brush.colour));
  const bool isHatched = brush.kind == Brush::kHatched;
  // The colour between the lines is a state and not part of the brush's record, so it has to be
  // set before something is filled.
  if (isHatched) setBackColour(brush.background);
  select(brushes_, kMostObjects, brush.kind, isHatched ? brush.key : brush.colour,
         [&](DWORD index) { write(kCreateBrush, index, brush.kind, brush.colour, brush.hatch); });
}

void Drawing::selectPen(LONG width, COLORREF colour) {
  add(contentOf(colour));
  // The width stands in for the kind: two thin pens are the same when width and colour agree.
  select(pens_, kMostObjects, static_cast<DWORD>(width), colour,
         [&](DWORD index) { write(kCreatePen, index, DWORD{0}, width, DWORD{0}, colour); });
}

/// Made anew each time: they are rare.
void Drawing::selectPen(const Pen& pen, const Brush& brush) {
  const bool isPattern = brush.kind == Brush::kPattern;
  add(isPattern ? brush.content : contentOf(brush.colour));
  if (brush.kind == Brush::kHatched) setBackColour(brush.background);
  const auto count = static_cast<DWORD>(pen.lengths.size());
  // Type, size and eleven fields make 52 bytes, then come the lengths. The list has at least one
  // entry, a zero if need be, so a pattern's header begins at 56 without lengths and at 60 with
  // two.
  const DWORD head = 52 + 4 * std::max(count, DWORD{1});
  Record record(kCreateExtendedPen);
  record << nextObject_ << (isPattern ? head : 0) << brush.headerSize
         << (isPattern ? head + brush.headerSize : 0) << brush.bitsSize << pen.style << pen.width
         << DWORD(isPattern ? BS_DIBPATTERNPT : brush.kind) << brush.colour << brush.hatch << count;
  for (DWORD length : pen.lengths) record << length;
  if (!count) record << DWORD{0};
  record << brush.bitmap();
  output_.add(record);
  // The number moves on only after both records have used it. The pen stays out of pens_, so a
  // later select() never finds it there.
  write(kSelectObject, nextObject_++);
}

void Drawing::addPoints(Type type, std::span<const POINT> points) {
  Record record(type);
  record << kNowhere << static_cast<DWORD>(points.size());
  for (const POINT& point : points) record << point;
  output_.add(record);
}

void Drawing::drawPath(Type how, Content content) {
  write(how, kNowhere);
  add(content);
}

void Drawing::clipTo(const RECT& rect) {
  if (clip_.kind == Clip::kRect && std::memcmp(&clip_.rect, &rect, sizeof rect) == 0) return;
  const auto [left, top, right, bottom] = rect;
  // Three lines are enough: closeFigure() draws the fourth one back to the start.
  const POINT others[] = {{left, bottom}, {right, bottom}, {right, top}};
  beginPath();
  moveTo({left, top});
  lineTo(others);
  closeFigure();
  endPath();
  // kCopy replaces the former clip, so nobody has to call removeClip() in between.
  write(kSelectClipPath, kCopy);
  clip_ = {Clip::kRect, 0, rect};
}

void Drawing::removeClip() {
  if (clip_.kind != Clip::kNone) write(kSelectClipRegion, DWORD{0}, kCopy, DWORD{0});
  clip_ = {};
}

void Drawing::fill(const RECT& rect, DWORD operation) {
  noteOperation(operation);
  write(kPattern, kNowhere, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top, operation);
  add(kGraphics);
}

void Drawing::draw(Bitmap bitmap, const RECT& to, DWORD operation, bool mayPack) {
  // kHead is all that comes before the header: 8 + 16 + 16 + 4 + 8 + 24 + 8 + 20 = 104 bytes.
  constexpr DWORD kBlackOnWhite = 1, kOpaque = 2, kHead = 104;
  setStretchMode(kBlackOnWhite);
  setBackgroundMode(kOpaque);
  noteOperation(operation);
  const std::string header = bitmap.header(bitmap.filledWidth());
  const auto headerSize = static_cast<DWORD>(header.size());
  StoredBits bits(bitmap, mayPack);
  Record record(kBitmap | (bits.isPacked() ? kPacked : 0));
  record << kNowhere << to.left << to.top << to.right - to.left << to.bottom - to.top << operation;
  record << POINT{} << std::string(24, '\0') << DWORD{0} << DWORD{0};  // all of it, without a transformation
  record << kHead << headerSize << kHead + headerSize << static_cast<DWORD>(bits.size())
         << static_cast<DWORD>(bitmap.size()) << header;
  // The record's size has to count the bits, which are not in it. They must follow at once, before
  // another record is added.
  output_.add(record.bytes(bits.size()));
  bits.write(output_);
  add(bitmap.content() | kGraphics);
}

// The source begins in row 0 and takes all rows, so only columns can be chosen here. Unlike
// draw(), this leaves the stretch mode to the caller.
void Drawing::stretch(Bitmap bitmap, LONG fromX, LONG width, const RECT& to, DWORD operation, bool mayPack) {
  constexpr DWORD kHead = 84;
  noteOperation(operation);
  const std::string header = bitmap.header(bitmap.filledWidth());
  const auto headerSize = static_cast<DWORD>(header.size());
  StoredBits bits(bitmap, mayPack);
  Record record(kStretchedBitmap | (bits.isPacked() ? kPacked : 0));
  record << kNowhere << to.left << to.top << fromX << LONG{0} << width
         << static_cast<DWORD>(bitmap.rowCount());
  record << kHead << headerSize << kHead + headerSize << static_cast<DWORD>(bits.size())
         << static_cast<DWORD>(bitmap.size()) << DWORD{0} << operation << to.right - to.left
         << to.bottom - to.top << header;
  output_.add(record.bytes(bits.size()));
  bits.write(output_);
  add(bitmap.content() | kGraphics);
}

void Drawing::drawText(std::u16string_view text, std::span<const DWORD> advances, POINT at,
                       const RECT* paper) {
  // The characters begin after 76 bytes and the advances right behind them, without filling: at 82
  // for three characters.
  constexpr DWORD kOpaque = 2, kHead = 76;
  const auto count = static_cast<DWORD>(text.size());
  Record record(kText);
  record << kNowhere << DWORD{0} << 0.0f << 0.0f << at << count << kHead << (paper ? kOpaque : 0)
         << (paper ? *paper : RECT{}) << kHead + 2 * count;
  for (WCHAR character : text) record << character;
  for (DWORD advance : advances) record << advance;
  output_.add(record);
  add(kTexts);
}

}  // namespace kiv::journal
