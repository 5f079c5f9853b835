/*
 * Passes drawing on to a printer driver's functions, or to the surface's own picture where the
 * driver has not hooked what is needed. fill, copy, draw and write first look for their function,
 * then leave out what the clip does not touch, and wrap the clip, brushes, path or text in objects
 * that live as long as the call. The last pattern and the last clip of several rectangles stay in
 * DriverCalls from one call to the next, so that a driver meets the same object or number again.
 */
#include "platform/gui/printing/DriverCalls.h"

#include "platform/gui/gdi/Codes.h"
#include "platform/gui/gdi/Objects.h"
#include "platform/gui/printing/Objects.h"

namespace platform::printing {
namespace {

/// Both bytes have the operation, unless what lies between hatches and dashes shall stay.
MIX mixOf(raster::Operation operation, bool isTransparent) {
  const int code = gdi::binaryCode(operation);
  // The low byte is for the line or the letters, the high byte for what lies between. R2_COPYPEN,
  // 13, gives 0x0D0D, or 0x0B0D when transparent, as R2_NOP is 11.
  return static_cast<MIX>(code | (isTransparent ? R2_NOP : code) << 8);
}

/// A line's attributes. Dashes of thin lines are told in dots.
class Line {
public:
  Line(const gdi::Stroke& stroke, int styleStep) : attributes{} {
    const bool isGeometric = stroke.isGeometric;
    const int unit = isGeometric ? 1 : styleStep;
    // Such a dash is shorter than one dot, and the division below would make it 0. LA_ALTERNATE
    // stands for it and needs no list of dashes.
    const bool isAlternate = !isGeometric && stroke.dashes.size() == 2 && stroke.dashes[0] < unit;
    attributes.fl = isGeometric ? LA_GEOMETRIC : isAlternate ? LA_ALTERNATE : 0;
    attributes.iJoin = gdi::lineCode(stroke.corner);
    attributes.iEndCap = gdi::lineCode(stroke.end);
    attributes.eMiterLimit = static_cast<FLOAT>(stroke.mitreLimit);
    attributes.elWidth = length(isGeometric ? stroke.width : 1, isGeometric);
    if (isAlternate) return;
    // Thin lines count in dots of styleStep pixels: with a step of 6, a dash of 18 becomes 3.
    for (int dash : stroke.dashes) dashes_.push_back(length(dash / unit, isGeometric));
    if (dashes_.empty()) return;
    attributes.cstyle = static_cast<ULONG>(dashes_.size());
    // Points into dashes_, so it is taken after the last push_back. A copied Line would still
    // point into the first one, hence no copies.
    attributes.pstyle = dashes_.data();
    attributes.elStyleState = length(static_cast<int>(stroke.walked / unit), isGeometric);
  }
  Line(const Line&) = delete;

  LINEATTRS attributes;

private:
  // FLOAT_LONG is a union: drivers read the float for geometric lines and the integer for the
  // others, so only the right one may be set.
  static FLOAT_LONG length(int pixels, bool isGeometric) {
    FLOAT_LONG value;
    if (isGeometric)
      value.e = static_cast<FLOAT>(pixels);
    else
      value.l = pixels;
    return value;
  }

  std::vector<FLOAT_LONG> dashes_;
};

/// On one axis: what lies beyond the source's borders, and its place in the area. False when nothing is left.
bool cut(int& from, int& to, int size, int& begin, int& end) {
  // An example: from -10 to 90 in a source of 50, shown in an area from 0 to 200. 10 lie before
  // and 40 behind, of a length of 100, so the source becomes 0 to 50 and the area 20 to 120. Both
  // keep the scale of 2.
  const int low = std::min(from, to), high = std::max(from, to);
  const int64_t length = int64_t{high} - low, space = int64_t{end} - begin;
  int64_t before = std::max(-low, 0), behind = std::max(high - size, 0);
  // A length of 0 ends here, too, so the divisions below never meet it.
  if (before + behind >= length) return false;
  const bool isMirrored = to < from;
  (isMirrored ? to : from) += static_cast<int>(before);
  (isMirrored ? from : to) -= static_cast<int>(behind);
  // In a mirrored copy the source's low end is shown at the area's far end, so the two losses
  // change places.
  if (isMirrored) std::swap(before, behind);
  // Multiplied as 64 bits, since two large lengths would overflow an int.
  begin += static_cast<int>(before * space / length);
  end -= static_cast<int>(behind * space / length);
  return begin < end;
}

/// Drivers get their pictures the right way round, and otherwise as they are: lines of two colours survive what thins
/// out others.
raster::Picture upright(const gdi::Copy& copy) {
  const auto& [left, top, right, bottom] = copy.part;
  const raster::Pixels& from = copy.source;
  // The size is that of the part without its sign, so stretch() turns it round but neither widens
  // nor narrows it.
  raster::Picture picture({std::abs(right - left), std::abs(bottom - top)}, from.format,
                          {from.colours.begin(), from.colours.end()});
  const raster::Rect all = picture.pixels().area();
  raster::stretch({picture.pixels(), raster::Region(all)}, all, from, copy.part);
  return picture;
}

}  // namespace

/// As the driver gets it. `clip` holds what does not lie beyond the surface, too.
class DriverCalls::Clip {
public:
  Clip(DriverCalls& calls, const raster::Region& clip) {
    const auto all = calls.area();
    // A clip that covers the whole surface is told as the plain area, and needs no number.
    if (clip.isRectangle() && (clip.bounds() & all) == all) {
      object_.emplace(all);
      return;
    }
    // The number changes only with a new region that is no rectangle. As long as the same one
    // comes, a driver can use again what it has made of it.
    if (!clip.isRectangle() && clip != calls.lastClip_) {
      calls.lastClip_ = clip;
      // 0 is passed over when the counter wraps, because in a CLIPOBJ it means that nothing may be
      // kept.
      if (++calls.clipId_ == 0) ++calls.clipId_;
    }
    object_.emplace(clip, calls.clipId_);
  }
  operator CLIPOBJ*() { return &*object_; }

private:
  std::optional<ClipObject> object_;
};

/// Drivers keep what they have made of a pattern as long as the same one is drawn with.
class DriverCalls::Brush {
public:
  Brush(DriverCalls& calls, const gdi::Fill& fill) : origin_{fill.origin.x, fill.origin.y} {
    const bool isPlain = !fill.pattern && !fill.hatch && !fill.picture;
    // A plain colour neither looks at the last pattern nor replaces it, so plain fills between two
    // patterned ones do not lose it.
    if (!isPlain && calls.lastPattern_ && isSame(calls.lastPattern_->fill(), fill)) {
      object_ = calls.lastPattern_;
      return;
    }
    object_ = std::make_shared<BrushObject>(fill, calls.record(),
                                            calls.driver_.find<PFN_DrvRealizeBrush>(INDEX_DrvRealizeBrush));
    if (!isPlain) calls.lastPattern_ = object_;
  }
  operator BRUSHOBJ*() { return object_.get(); }
  POINTL* origin() { return &origin_; }

private:
  static bool isSame(const gdi::Fill& one, const gdi::Fill& other) {
    // Only fills that have a pattern can be the same, and it is compared by its content. The
    // origin may differ, as each Brush holds its own and passes it separately.
    return one.hatch == other.hatch && one.picture == other.picture && one.pattern && other.pattern &&
           *one.pattern == *other.pattern;
  }

  // Shared, because another Brush may replace lastPattern_ while this one is still needed, as with
  // the inside and the outline in draw().
  std::shared_ptr<BrushObject> object_;
  POINTL origin_;
};

raster::Rect DriverCalls::area() const {
  return {0, 0, surface_->record.sizlBitmap.cx, surface_->record.sizlBitmap.cy};
}

void DriverCalls::fill(const raster::Region& clip, const raster::Rect& area, const gdi::Fill& fill,
                       raster::Operation operation) {
  auto* bitBlt = hooked<PFN_DrvBitBlt>(HOOK_BITBLT, INDEX_DrvBitBlt);
  if (!bitBlt) {
    if (auto* picture = surface_->picture()) picture->fill(clip, area, fill, operation);
    return;
  }
  if (!clip.touches(area & this->area())) return;
  // In a ROP4 the high byte is the operation for a hatch's background, and 0xAA leaves the paper
  // as it is. PATCOPY, 0xF0, becomes 0xAAF0 when transparent and 0xF0F0 otherwise.
  constexpr ULONG kKeepsPaper = 0xAA00;
  const auto code = static_cast<ROP4>(operation);
  const bool isTransparent = fill.hatch && fill.hatch->isTransparent;
  Brush brush(*this, fill);
  RECTL place = recordOf(area);
  bitBlt(record(), nullptr, nullptr, Clip(*this, clip), nullptr, &place, nullptr, nullptr, brush,
         brush.origin(), code | (isTransparent ? kKeepsPaper : code << 8));
}

void DriverCalls::copy(const raster::Region& clip, const gdi::Copy& copy) {
  // Only this function takes all operations, so without it the whole copy goes to the picture.
  // copyUpright relies on this check.
  if (!hooked<PFN_DrvStretchBltROP>(HOOK_STRETCHBLTROP, INDEX_DrvStretchBltROP)) {
    if (auto* picture = surface_->picture()) picture->copy(clip, copy);
    return;
  }
  // A copy of its own, since cut() shortens part and area in place.
  auto wanted = copy;
  auto& [left, top, right, bottom] = wanted.part;
  const auto [width, height] = copy.source.size;
  if (!cut(left, right, width, wanted.area.left, wanted.area.right) ||
      !cut(top, bottom, height, wanted.area.top, wanted.area.bottom) || !clip.touches(wanted.area & area()))
    return;
  // cut() has already turned away what has no length, so a part that still counts as empty runs
  // backwards and must be turned first.
  if (!wanted.part.isEmpty()) return copyUpright(clip, wanted);
  const auto picture = upright(wanted);
  copyUpright(clip, {wanted.area, picture.pixels(), picture.pixels().area(), wanted.shrinking,
                     wanted.operation, wanted.fill, wanted.adjustment});
}

void DriverCalls::copyUpright(const raster::Region& clip, const gdi::Copy& copy) {
  const auto& [area, pixels, part, shrinking, operation, fill, adjustment] = copy;
  SURFOBJ source = recordOf(pixels);
  ColourObject colours(pixels, record()->iBitmapFormat);
  RECTL place = recordOf(area), taken = recordOf(part);
  Clip clipped(*this, clip);
  const bool isPlain = operation == raster::Operation::kSource;
  const bool isSameSize = part.width() == area.width() && part.height() == area.height();
  // The simplest function that will do is taken: DrvCopyBits for the same size, DrvStretchBlt for
  // another, and DrvStretchBltROP for other operations or where those are not hooked.
  if (auto* copyBits = hooked<PFN_DrvCopyBits>(HOOK_COPYBITS, INDEX_DrvCopyBits);
      copyBits && isPlain && isSameSize) {
    POINTL corner{part.left, part.top};
    copyBits(record(), &source, clipped, &colours, &place, &corner);
    return;
  }
  const auto mode = static_cast<ULONG>(gdi::stretchModeOf(shrinking));
  // The driver's parameter is not const, so it gets a copy.
  COLORADJUSTMENT own = adjustment ? *adjustment : COLORADJUSTMENT{};
  auto* adjusted = adjustment ? &own : nullptr;
  Brush brush(*this, fill);
  if (auto* stretch = hooked<PFN_DrvStretchBlt>(HOOK_STRETCHBLT, INDEX_DrvStretchBlt); stretch && isPlain) {
    stretch(record(), &source, nullptr, clipped, &colours, adjusted, brush.origin(), &place, &taken, nullptr,
            mode);
    return;
  }
  const auto code = static_cast<DWORD>(operation);
  // The upper four bits of the code are the results with the brush's bit set, the lower four those
  // without. SRCCOPY, 0xCC, has the same in both and needs no brush; MERGECOPY, 0xC0, does need
  // one.
  const bool needsBrush = (code >> 4 & 0xF) != (code & 0xF);
  driver_.find<PFN_DrvStretchBltROP>(INDEX_DrvStretchBltROP)(
      record(), &source, nullptr, clipped, &colours, adjusted, brush.origin(), &place, &taken, nullptr, mode,
      needsBrush ? static_cast<BRUSHOBJ*>(brush) : nullptr, code | code << 8);
}

void DriverCalls::draw(const raster::Region& clip, const gdi::Shape& shape) {
  auto* both = hooked<PFN_DrvStrokeAndFillPath>(HOOK_STROKEANDFILLPATH, INDEX_DrvStrokeAndFillPath);
  auto* fill = hooked<PFN_DrvFillPath>(HOOK_FILLPATH, INDEX_DrvFillPath);
  auto* stroke = hooked<PFN_DrvStrokePath>(HOOK_STROKEPATH, INDEX_DrvStrokePath);
  // Both are required, so that one shape is not drawn half by the driver and half by the picture.
  if (!fill || !stroke) {
    if (auto* picture = surface_->picture()) picture->draw(clip, shape);
    return;
  }
  if (!clip.touches(area())) return;
  Clip clipped(*this, clip);
  PathObject path(shape.path);
  TransformObject unchanged;
  const FLONG options = shape.filling == raster::Path::Filling::kWinding ? FP_WINDINGMODE : FP_ALTERNATEMODE;
  const MIX mix = mixOf(shape.operation, shape.isTransparent);
  const auto* outline = shape.outline;
  std::optional<Brush> inside;
  if (shape.inside) inside.emplace(*this, *shape.inside);
  // One call for both works only with an outline without gaps, as the gaps' colour has to come
  // between the inside and the dashes. Otherwise the inside is filled here alone, and the reset
  // makes the code below choose the plain stroke.
  if (inside && (!both || !outline || outline->gaps)) {
    fill(record(), &path, clipped, *inside, inside->origin(), mix, options);
    inside.reset();
    // The driver has read the path to its end, so the next call needs it from the start.
    path.start();
  }
  if (!outline) return;
  // First an undashed line in the gaps' colour, then the dashes over it. For those the mix is
  // transparent, or they would paint between themselves again.
  if (outline->gaps) {
    Brush gaps(*this, {*outline->gaps});
    // A count of its own, so that this line leaves the outline's alone.
    int64_t walked = 0;
    Line whole({.gaps = {}, .walked = walked}, styleStep_);
    stroke(record(), &path, clipped, &unchanged, gaps, gaps.origin(), &whole.attributes, mix);
    path.start();
  }
  Brush ink(*this, outline->fill);
  Line line(*outline, styleStep_);
  if (inside)
    both(record(), &path, clipped, &unchanged, ink, &line.attributes, *inside, ink.origin(), mix, options);
  else
    stroke(record(), &path, clipped, &unchanged, ink, ink.origin(), &line.attributes,
           mixOf(shape.operation, shape.isTransparent || outline->gaps));
  if (!outline->dashes.empty()) gdi::walk(shape);
}

void DriverCalls::write(const raster::Region& clip, const gdi::TextRun& text) {
  auto* textOut = hooked<PFN_DrvTextOut>(HOOK_TEXTOUT, INDEX_DrvTextOut);
  if (!textOut) {
    if (auto* picture = surface_->picture()) picture->write(clip, text);
    return;
  }
  if (!clip.touches(area())) return;
  const auto& letters = text.font->letters();
  const auto& metrics = letters.metrics();
  std::vector<raster::Point> places;
  int width = 0;
  for (size_t i = 0; i < text.characters.size(); ++i) {
    // Each letter stands where those before it end: advances of 7, 5 and 6 give 0, 7 and 12, and a
    // width of 18. turned() lets them follow the slope of a turned font.
    places.push_back(text.start + letters.turned({width, 0}));
    // Advances that are given replace the font's own, and there must be one for each character.
    width += text.advances.empty() ? letters.letter(text.characters[i]).advance : text.advances[i];
  }
  // Relative to the start of the baseline, so what is above it is negative. It fits level text
  // only; turned text gets its bounds from around().
  const raster::Rect level{0, -metrics.ascent, width, metrics.descent};
  TextObject string(text.characters, places,
                    recordOf(letters.isTurned() ? around(text) : level + text.start));
  FontObject font(text.font);
  // Lines below and through the text, and an empty one behind them.
  std::vector<RECTL> lines;
  const auto addLine = [&](bool isWanted, int below) {
    if (isWanted && !text.isUnderlinedByOthers)
      lines.push_back(recordOf(raster::Rect{0, below, width, below + metrics.lineThickness} + text.start));
  };
  addLine(text.font->description.lfUnderline, metrics.underline);
  addLine(text.font->description.lfStrikeOut, metrics.strikeOut);
  // DrvTextOut reads the lines until it meets an empty rectangle. As this one is there in any
  // case, more than one means that there is a real line.
  lines.push_back({});
  Brush ink(*this, {text.colour});
  // Without paper the colour is 0 but has no effect, because the rectangle to fill is then null.
  Brush paper(*this, {text.paper ? text.paper->colour : 0});
  RECTL behind = text.paper ? recordOf(text.paper->area) : RECTL{};
  textOut(record(), &string, &font, Clip(*this, clip), lines.size() > 1 ? lines.data() : nullptr,
          text.paper ? &behind : nullptr, ink, paper, ink.origin(), mixOf(raster::Operation::kBrush, false));
}

}  // namespace platform::printing
