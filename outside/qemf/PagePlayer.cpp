#include "outside/qemf/PagePlayer.h"

#include <algorithm>
#include <bit>

using namespace kiv::journal;

namespace kiv {
namespace {

constexpr size_t kBounds = sizeof(RECT);  // nobody fills them in

DWORD toRasterOperation(DWORD code) {
  return (code & 0xFF) << 16;
}

HGDIOBJ createBrush(Fields fields) {
  LOGBRUSH brush;
  brush.lbStyle = fields.take<UINT>();
  brush.lbColor = fields.take<COLORREF>();
  brush.lbHatch = fields.take<DWORD>();
  return brush.lbStyle <= BS_HATCHED ? CreateBrushIndirect(&brush) : nullptr;
}

HGDIOBJ createPatternBrush(Fields fields) {
  fields.skip(sizeof(DWORD));  // colours are always colours
  const auto picture = Picture::read(fields, fields.take<Picture::Place>(), false);
  return picture ? CreateDIBPatternBrushPt(picture->packed().data(), DIB_RGB_COLORS) : nullptr;
}

}  // namespace

PagePlayer::~PagePlayer() {
  for (int first : {BLACK_PEN, WHITE_BRUSH, SYSTEM_FONT}) SelectObject(context_, GetStockObject(first));
  SetBrushOrgEx(context_, 0, 0, nullptr);
  SelectClipRgn(context_, nullptr);
  AbortPath(context_);  // all else stands at the head of each page
}

void PagePlayer::play(std::span<const Reader::RecordView> records) {
  for (const Reader::RecordView& record : records) play(record);
}

void PagePlayer::play(const Reader::RecordView& record) {
  Fields fields(record.fields);
  const bool isPacked = record.type & kPacked;
  switch (const DWORD type = record.type & ~kPacked) {
    case kPattern: {
      fields.skip(kBounds);
      const Part to = place_(fields.take<Part>());
      PatBlt(context_, to.x, to.y, to.width, to.height, toRasterOperation(fields.take<DWORD>()));
      break;
    }
    case kBitmap:
      drawBitmap(fields, isPacked);
      break;
    case kStretchedBitmap:
      drawStretched(fields, isPacked);
      break;
    case kText:
      drawText(fields);
      break;
    default:
      static_cast<void>(setState(type, fields) || playPath(type, fields) || changeObjects(type, fields));
  }
}

bool PagePlayer::setState(DWORD type, Fields fields) {
  if (type == kSetColourAdjustment) {
    const auto adjustment = fields.take<COLORADJUSTMENT>();
    SetColorAdjustment(context_, &adjustment);
    return true;
  }
  const auto value = fields.take<int>();
  switch (type) {
    case kSetBackgroundMode:
      SetBkMode(context_, value);
      break;
    case kSetFillMode:
      SetPolyFillMode(context_, value);
      break;
    case kSetRasterOperation:
      SetROP2(context_, value);
      break;
    case kSetStretchMode:
      SetStretchBltMode(context_, value);
      break;
    case kSetTextAlign:
      SetTextAlign(context_, static_cast<UINT>(value));
      break;
    case kSetTextColour:
      SetTextColor(context_, static_cast<COLORREF>(value));
      break;
    case kSetBackColour:
      SetBkColor(context_, static_cast<COLORREF>(value));
      break;
    case kSetBrushOrigin:
      SetBrushOrgEx(context_, place_.x(value), place_.y(fields.take<int>()), nullptr);
      break;
    case kSetMiterLimit:
      SetMiterLimit(context_, std::bit_cast<float>(value), nullptr);
      break;
    default:
      return false;
  }
  return true;
}

bool PagePlayer::playPath(DWORD type, Fields fields) {
  switch (type) {
    case kBeginPath:
      BeginPath(context_);
      break;
    case kEndPath:
      EndPath(context_);
      break;
    case kCloseFigure:
      CloseFigure(context_);
      break;
    case kFillPath:
      FillPath(context_);
      break;
    case kStrokePath:
      StrokePath(context_);
      break;
    case kStrokeAndFillPath:
      StrokeAndFillPath(context_);
      break;
    case kSelectClipPath:
      SelectClipPath(context_, fields.take<int>());
      keepWithinLimits();
      break;
    case kSelectClipRegion:
      SelectClipRgn(context_, nullptr);
      keepWithinLimits();
      break;
    case kMoveTo: {
      const POINT to = place_(fields.take<POINT>());
      MoveToEx(context_, to.x, to.y, nullptr);
      break;
    }
    case kPolyLineTo:
    case kPolyBezierTo: {
      fields.skip(kBounds);
      std::vector<POINT> points = fields.takeList<POINT>(fields.take<DWORD>());
      for (POINT& point : points) point = place_(point);
      (type == kPolyLineTo ? PolylineTo : PolyBezierTo)(context_, points.data(),
                                                        static_cast<DWORD>(points.size()));
      break;
    }
    default:
      return false;
  }
  return true;
}

bool PagePlayer::changeObjects(DWORD type, Fields fields) {
  const auto index = fields.take<DWORD>();
  switch (type) {
    case kSelectObject:
      if (const auto object = objects_.find(index); object != objects_.end())
        SelectObject(context_, object->second.get());
      break;
    case kDeleteObject:
      objects_.erase(index);
      break;
    case kCreatePen:
      objects_[index].reset(createPen(fields));
      break;
    case kCreateBrush:
      objects_[index].reset(createBrush(fields));
      break;
    case kCreateFont:
      objects_[index].reset(createFont(fields));
      break;
    case kCreatePatternBrush:
      objects_[index].reset(createPatternBrush(fields));
      break;
    case kCreateExtendedPen:
      objects_[index].reset(createExtendedPen(fields));
      break;
    default:
      return false;
  }
  return true;
}

void PagePlayer::drawBitmap(Fields fields, bool isPacked) {
  fields.skip(kBounds);
  const Part from = fields.take<Part>(), to = place_(from);
  const auto operation = fields.take<DWORD>();
  fields.skip(40);  // all of it, as it is
  if (to.touches(band_))
    draw(picture_.read(fields, fields.take<Picture::Place>(), isPacked), to, 0, {from.width, from.height},
         operation);
}

void PagePlayer::drawStretched(Fields fields, bool isPacked) {
  fields.skip(kBounds);
  const auto corner = fields.take<POINT>();
  const LONG left = fields.take<POINT>().x;  // all rows are wanted, but not all of each
  const auto from = fields.take<SIZE>();
  const auto place = fields.take<Picture::Place>();
  fields.skip(2 * sizeof(DWORD));
  const auto operation = fields.take<DWORD>();
  const auto size = fields.take<SIZE>();
  const Part to = place_(Part{corner.x, corner.y, size.cx, size.cy});
  if (to.touches(band_)) draw(picture_.read(fields, place, isPacked), to, left, from, operation);
}

void PagePlayer::draw(const Picture* picture, const Part& to, LONG left, SIZE from, DWORD operation) {
  if (!picture || left < 0 || from.cx < 1 || from.cx > picture->width() - left || from.cy < 1 ||
      from.cy > picture->height())
    return;
  StretchDIBits(context_, to.x, to.y, to.width, to.height, left, 0, from.cx, from.cy, picture->bits(),
                picture->info(), DIB_RGB_COLORS, toRasterOperation(operation));
}

void PagePlayer::drawText(Fields fields) {
  fields.skip(kBounds + 3 * sizeof(DWORD));
  const POINT at = place_(fields.take<POINT>());
  const auto count = fields.take<DWORD>(), text = fields.take<DWORD>(), options = fields.take<DWORD>();
  const auto [left, top, right, bottom] = fields.take<RECT>();
  const RECT area{place_.x(left), place_.y(top), place_.x(right), place_.y(bottom)};
  const auto advances = fields.take<DWORD>();
  const auto characters = Fields(fields.part(text, 2 * size_t{count})).takeList<WCHAR>(count);
  auto ways = Fields(fields.part(advances, 4 * size_t{count})).takeList<INT>(count);
  ways.resize(characters.size());
  // A line keeps its length, however short the way to each of its letters is.
  int64_t sum = 0;
  for (INT& way : ways) {
    const LONG before = place_.x.scale(sum);
    sum += way;
    way = place_.x.scale(sum) - before;
  }
  ExtTextOutW(context_, at.x, at.y, options & ETO_OPAQUE, &area, characters.data(),
              static_cast<UINT>(characters.size()), ways.data());
}

HGDIOBJ PagePlayer::createPen(Fields fields) const {
  const auto style = fields.take<int>();
  const auto width = fields.take<POINT>();
  return CreatePen(style, place_.scale(std::max<LONG>(width.x, 1)), fields.take<COLORREF>());
}

HGDIOBJ PagePlayer::createExtendedPen(Fields fields) const {
  const auto [header, headerSize, bits, bitsSize] = fields.take<Picture::Place>();
  auto style = fields.take<DWORD>();
  const LONG width = place_.scale(std::max<LONG>(fields.take<LONG>(), 1));
  LOGBRUSH brush;
  brush.lbStyle = fields.take<UINT>();
  brush.lbColor = fields.take<COLORREF>();
  brush.lbHatch = fields.take<DWORD>();
  std::vector<DWORD> styles = fields.takeList<DWORD>(fields.take<DWORD>());
  LONG unit = 1;  // of the dashes, in dots
  if (!(style & PS_GEOMETRIC) && width > 1) {
    // Pens of one dot know no other width, and have their own measure for dashes.
    const bool isAlternate = (style & PS_STYLE_MASK) == PS_ALTERNATE;
    if (isAlternate) styles = {1, 1};
    unit = isAlternate ? 1 : std::max(GetDeviceCaps(context_, LOGPIXELSX) / 25, 1);
    style = PS_GEOMETRIC | PS_ENDCAP_FLAT | (isAlternate ? PS_USERSTYLE : style & PS_STYLE_MASK);
  }
  if (style & PS_GEOMETRIC)
    for (DWORD& length : styles)
      length = static_cast<DWORD>(place_.scale(static_cast<LONG>(std::min<DWORD>(length, 0xFFFF)) * unit));
  std::vector<DWORD> pattern;
  if (brush.lbStyle > BS_HATCHED) {
    const auto picture = Picture::read(fields, {header, headerSize, bits, bitsSize}, false);
    if (!picture) return nullptr;
    pattern = picture->packed();
    brush = {BS_DIBPATTERNPT, DIB_RGB_COLORS, reinterpret_cast<ULONG_PTR>(pattern.data())};
  }
  return ExtCreatePen(style, static_cast<DWORD>(width), &brush, static_cast<DWORD>(styles.size()),
                      styles.empty() ? nullptr : styles.data());
}

HGDIOBJ PagePlayer::createFont(Fields fields) const {
  auto font = fields.take<LOGFONTW>();
  font.lfHeight = font.lfHeight < 0 ? -place_.scale(-font.lfHeight) : place_.scale(font.lfHeight);
  font.lfFaceName[LF_FACESIZE - 1] = 0;
  return CreateFontIndirectW(&font);
}

/// The clip region is new.
void PagePlayer::keepWithinLimits() {
  if (!place_.limits) return;
  const auto [left, top, right, bottom] = *place_.limits;
  const POINT corners[] = {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
  BeginPath(context_);
  Polygon(context_, corners, std::size(corners));
  EndPath(context_);
  SelectClipPath(context_, RGN_AND);
}

}  // namespace kiv
