#include "driver/journal/Drawing.h"

#include <algorithm>
#include <utility>

#include "driver/journal/Packing.h"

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

std::string Bitmap::header() const {
  BITMAPINFOHEADER header{};
  header.biSize = sizeof header;
  header.biWidth = width;
  header.biHeight = height;
  header.biPlanes = 1;
  header.biBitCount = bitCount;
  header.biClrUsed = static_cast<DWORD>(colours.size());
  std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
  bytes.append(reinterpret_cast<const char*>(colours.data()), colours.size() * sizeof colours[0]);
  return colours.empty() ? bytes + std::string(sizeof(DWORD), '\0') : bytes;
}

void Drawing::begin() {
  constexpr DWORD kBaseline = 24;
  content_ = 0;
  backgroundMode_ = fillMode_ = stretchMode_ = 1;
  rasterOperation_ = 13;
  backColour_ = 0xFFFFFF;
  textColour_ = 0;
  brushOrigin_ = {};
  clip_ = {};
  brushes_.clear();
  pens_.clear();
  write(kSetBackgroundMode, backgroundMode_);
  write(kSetRasterOperation, rasterOperation_);
  write(kSetFillMode, fillMode_);
  write(kSetStretchMode, stretchMode_);
  write(kSetTextAlign, kBaseline);
  write(kSetBackColour, backColour_);
  write(kSetTextColour, textColour_);
  write(kSelectClipRegion, DWORD{0}, kCopy, DWORD{0});
  write(kSetMiterLimit, 10.0f);
}

void Drawing::set(Type type, DWORD& now, DWORD value) {
  if (std::exchange(now, value) != value) write(type, value);
}

void Drawing::noteColour(COLORREF colour) {
  const BYTE red = GetRValue(colour), green = GetGValue(colour), blue = GetBValue(colour);
  if (red != green || green != blue)
    add(kGreyOrColour | kColour);
  else if (red != 0 && red != 0xFF)
    add(kGreyOrColour);
}

void Drawing::noteOperation(DWORD operation) {
  if (!contains(kUsualFillings, operation & 0xFF)) add(kUnusualOperation);
}

void Drawing::setRasterOperation(DWORD operation) {
  if (operation != rasterOperation_ && !contains(kUsualOperations, operation)) add(kUnusualOperation);
  set(kSetRasterOperation, rasterOperation_, operation);
}

void Drawing::setBackColour(COLORREF colour) {
  if (colour != backColour_) noteColour(colour);
  set(kSetBackColour, backColour_, colour);
}

void Drawing::setTextColour(COLORREF colour) {
  if (colour != textColour_) noteColour(colour);
  set(kSetTextColour, textColour_, colour);
}

void Drawing::setBrushOrigin(POINT origin) {
  auto isCorner = [](POINT point) { return point.x == 0 && point.y == 0; };
  if (!isCorner(origin) || !isCorner(brushOrigin_)) write(kSetBrushOrigin, origin);
  brushOrigin_ = origin;
}

template <class Make>
void Drawing::select(Objects& objects, DWORD kind, DWORD key, Make make) {
  auto object = std::ranges::find_if(
      objects, [=](const Object& known) { return known.kind == kind && known.key == key; });
  if (object == objects.end()) {
    if (objects.size() == kMostObjects) {
      write(kDeleteObject, objects.back().index);
      objects.pop_back();
    }
    make(nextObject_);
    object = objects.insert(objects.end(), {kind, key, nextObject_++});
  }
  std::rotate(objects.begin(), object, object + 1);
  write(kSelectObject, objects.front().index);
}

void Drawing::selectBrush(COLORREF colour) {
  constexpr DWORD kSolid = 0;
  noteColour(colour);
  select(brushes_, kSolid, colour,
         [&](DWORD index) { write(kCreateBrush, index, kSolid, colour, DWORD{0}); });
}

void Drawing::selectPen(LONG width, COLORREF colour) {
  noteColour(colour);
  select(pens_, static_cast<DWORD>(width), colour,
         [&](DWORD index) { write(kCreatePen, index, DWORD{0}, width, DWORD{0}, colour); });
}

void Drawing::addPoints(Type type, std::span<const POINT> points) {
  Record record(type);
  record << kNowhere << static_cast<DWORD>(points.size());
  for (const POINT& point : points) record << point;
  output_.add(record);
}

void Drawing::drawPath(Type how) {
  write(how, kNowhere);
  add(kGraphics);
}

void Drawing::clipTo(const RECT& rect) {
  if (clip_.kind == Clip::kRect && std::memcmp(&clip_.rect, &rect, sizeof rect) == 0) return;
  const auto [left, top, right, bottom] = rect;
  const POINT others[] = {{left, bottom}, {right, bottom}, {right, top}};
  beginPath();
  moveTo({left, top});
  lineTo(others);
  closeFigure();
  endPath();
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

void Drawing::draw(const Bitmap& bitmap, const RECT& to, DWORD operation, bool mayPack) {
  constexpr DWORD kBlackOnWhite = 1, kOpaque = 2, kHead = 104;
  setStretchMode(kBlackOnWhite);
  setBackgroundMode(kOpaque);
  noteOperation(operation);
  for (DWORD colour : bitmap.colours) noteColour(colour);
  if (bitmap.colours.size() == 256) add(kColourTable);
  if (bitmap.bitCount == 24) add(kGreyOrColour | kColour | kPhoto);

  std::optional<std::string> packed;
  if (mayPack)
    packed = bitmap.bitCount == 24
                 ? packPixels(bitmap.bits, static_cast<size_t>(bitmap.width), bitmap.rowSize())
                 : packBytes(bitmap.bits);
  const std::string& bits = packed ? *packed : bitmap.bits;
  const std::string header = bitmap.header();
  const auto headerSize = static_cast<DWORD>(header.size());
  Record record(kBitmap | (packed ? kPacked : 0));
  record << kNowhere << to.left << to.top << to.right - to.left << to.bottom - to.top << operation;
  record << POINT{} << std::string(24, '\0') << DWORD{0} << DWORD{0};  // all of it, without a transformation
  record << kHead << headerSize << kHead + headerSize << static_cast<DWORD>(bits.size())
         << static_cast<DWORD>(bitmap.bits.size()) << header << bits;
  output_.add(record);
  add(kGraphics);
}

}  // namespace kiv::journal
