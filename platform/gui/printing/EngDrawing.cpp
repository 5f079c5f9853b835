// The drawing of winddi/services.h: the records of a driver's call become what the raster core takes.

#include <cmath>
#include <utility>

#include "platform/gui/gdi/Codes.h"
#include "platform/gui/gdi/Objects.h"
#include "platform/gui/printing/Objects.h"
#include "platform/gui/printing/Surfaces.h"

using namespace platform;
using namespace platform::printing;

namespace {

/// Where a call draws. False, with the last error 87, for a surface without bits.
class Target {
public:
  // A null record is treated like a surface without bits. The surface is looked up by its handle,
  // so the record's own pointers and size play no part in where the call draws.
  explicit Target(const SURFOBJ* to) : surface_(to ? surfaceOf(to->hsurf) : nullptr) {
    if (surface_) picture_ = surface_->picture();
    if (picture_)
      whole_ = raster::Region(picture_->picture().area());
    else
      SetLastError(ERROR_INVALID_PARAMETER);
  }

  explicit operator bool() const { return picture_ != nullptr; }
  gdi::PictureSurface* operator->() const { return picture_; }
  // A null clip and DC_TRIVIAL both mean the whole picture. Any other record must be the base of a
  // ClipObject, since the cast is unchecked. The result refers into this Target or into the clip,
  // so both must outlive its use.
  const raster::Region& clip(const CLIPOBJ* clip) const {
    return clip && clip->iDComplexity != DC_TRIVIAL ? static_cast<const ClipObject*>(clip)->region() : whole_;
  }

private:
  // Held for the whole call, because picture_ is a plain pointer obtained from this surface.
  std::shared_ptr<SurfaceObject> surface_;
  gdi::PictureSurface* picture_ = nullptr;
  raster::Region whole_;
};

// Without a brush the result is a default fill, and then the origin is ignored too. A null origin
// leaves the one that the brush's own fill has.
gdi::Fill fillOf(BRUSHOBJ* brush, const POINTL* origin) {
  if (!brush) return {};
  gdi::Fill fill = static_cast<BrushObject*>(brush)->fill();
  if (origin) fill.origin = {origin->x, origin->y};
  return fill;
}

/// What is copied from: another surface, or bits that only their record knows.
class Source {
public:
  // With a handle, the pixels come from the surface's picture and the XLATEOBJ is not read. If
  // that surface has no bits, pixels keeps its default, which stretch detects by its top. Without
  // a handle, the record describes the bits and the XLATEOBJ supplies their colour table, which
  // must be complete before pixelsOf receives it.
  Source(const SURFOBJ& from, XLATEOBJ* colours) {
    if (from.hsurf) {
      surface_ = surfaceOf(from.hsurf);
      if (auto* picture = surface_ ? surface_->picture() : nullptr) pixels = picture->picture();
      return;
    }
    if (colours)
      for (ULONG colour : static_cast<ColourObject*>(colours)->sourceColours())
        colours_.push_back(gdi::colourOf(colour));
    pixels = pixelsOf(from, colours_);
  }

  raster::Pixels pixels;

private:
  std::shared_ptr<SurfaceObject> surface_;
  std::vector<raster::Colour> colours_;
};

// The common path of all copies from a source. Masks are refused, as are modes outside
// BLACKONWHITE to HALFTONE. The target is checked first, so nothing of the source is read when
// there is nowhere to draw.
BOOL stretch(SURFOBJ* toRecord, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip, XLATEOBJ* colours,
             const RECTL& area, const RECTL& part, ULONG mode, const gdi::Fill& fill, DWORD operation,
             const COLORADJUSTMENT* adjustment = nullptr) {
  const Target to(toRecord);
  if (!to) return FALSE;
  if (!from || mask || mode < BLACKONWHITE || mode > HALFTONE) return fail(ERROR_INVALID_PARAMETER);
  const Source source(*from, colours);
  if (!source.pixels.top) return fail(ERROR_INVALID_PARAMETER);
  // Only the low byte of the operation counts. In a ROP4 that is the foreground operation; the
  // next byte would apply where a mask is clear, and masks have been refused above. So 0xF0F0
  // becomes 0xF0.
  gdi::Copy copy{.area = areaOf(area),
                 .source = source.pixels,
                 .part = areaOf(part),
                 .shrinking = gdi::shrinkingOf(static_cast<int>(mode)),
                 .operation = static_cast<raster::Operation>(operation & 0xFF),
                 .fill = fill,
                 .adjustment = adjustment};
  // Mirrored is the part, not the area.
  if (copy.area.left > copy.area.right) {
    // Swapping both pairs keeps each edge of the part with its edge of the area. An area from 4 to
    // 0 with a part from 0 to 2 becomes an area from 0 to 4 with a part from 2 to 0, which is read
    // from right to left.
    std::swap(copy.area.left, copy.area.right);
    std::swap(copy.part.left, copy.part.right);
  }
  // Independent of the swap above: an area reversed in both directions turns the part by half a
  // circle.
  if (copy.area.top > copy.area.bottom) {
    std::swap(copy.area.top, copy.area.bottom);
    std::swap(copy.part.top, copy.part.bottom);
  }
  to->copy(to.clip(clip), copy);
  return TRUE;
}

/// Both may be missing.
BOOL draw(SURFOBJ* toRecord, PATHOBJ* path, CLIPOBJ* clip, const gdi::Fill* inside, FLONG options,
          const gdi::Stroke* outline, MIX mix) {
  // The path must be a PathObject, as the cast is unchecked, and it is read only once the target
  // is known to have bits. Any options without FP_WINDINGMODE, 0 included, fill alternately. Of
  // the mix only the low byte, the foreground mix, is used.
  const Target to(toRecord);
  if (!to) return FALSE;
  to->draw(to.clip(clip), {.path = static_cast<PathObject*>(path)->path(),
                           .filling = options & FP_WINDINGMODE ? raster::Path::Filling::kWinding
                                                               : raster::Path::Filling::kAlternate,
                           .inside = inside,
                           .outline = outline,
                           .operation = gdi::binaryOperation(static_cast<int>(mix & 0xFF))});
  return TRUE;
}

// Turns a LINEATTRS into a stroke. The order of the members matters: walked_ is initialised by
// reading isGeometric_, so that must be declared before it. The stroke is declared ahead of both
// and of dashes_, so it starts empty and is filled only at the end of the constructor.
class Line {
public:
  // LINEATTRS keeps its lengths in unions: geometric lines use the float member, cosmetic ones the
  // integer. Reading the wrong one would give the bits of the other type, so each access asks
  // isGeometric_. A geometric length of 2.6 is rounded to 3.
  Line(BRUSHOBJ* brush, const POINTL* origin, const LINEATTRS& line)
      : isGeometric_(line.fl & LA_GEOMETRIC),
        walked_(isGeometric_ ? std::lround(line.elStyleState.e) : line.elStyleState.l) {
    // A null pstyle gives an empty span whatever cstyle says, and so a line without dashes.
    for (const FLOAT_LONG& length : std::span(line.pstyle, line.pstyle ? line.cstyle : 0))
      dashes_.push_back(isGeometric_ ? static_cast<int>(std::lround(length.e)) : length.l);
    // Replaces any style array: one drawn, one left out.
    if (line.fl & LA_ALTERNATE) dashes_ = {1, 1};
    // A cosmetic line is one wide whatever elWidth holds.
    stroke.emplace(gdi::Stroke{.fill = fillOf(brush, origin),
                               .width = isGeometric_ ? static_cast<int>(std::lround(line.elWidth.e)) : 1,
                               .dashes = dashes_,
                               .gaps = {},
                               .walked = walked_,
                               .isGeometric = isGeometric_,
                               .end = gdi::lineForm<raster::Path::End>(line.iEndCap),
                               .corner = gdi::lineForm<raster::Path::Corner>(line.iJoin),
                               .mitreLimit = line.eMiterLimit});
  }

  std::optional<gdi::Stroke> stroke;

private:
  const bool isGeometric_;
  int64_t walked_;
  std::vector<int> dashes_;
};

}  // namespace

// The rectangle serves as both clip and area, so no clip record is involved. The colour goes
// through colourOf and not through a brush or an XLATEOBJ.
BOOL WINAPI EngEraseSurface(SURFOBJ* surface, RECTL* area, ULONG colour) {
  const Target to(surface);
  if (!to) return FALSE;
  const auto place = areaOf(*area);
  to->fill(raster::Region(place), place, {gdi::colourOf(colour)}, raster::Operation::kBrush);
  return TRUE;
}

// With a source this is a stretch whose part has the size of the area: an area of {0, 2, 10, 4}
// and a corner of {0, 0} give the part {0, 0, 10, 2}. A null corner counts as {0, 0}. COLORONCOLOR
// is there to satisfy the mode check, as nothing is shrunk. Without a source the area is filled,
// and the operation decides how the brush meets what is there.
BOOL WINAPI EngBitBlt(SURFOBJ* toRecord, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip, XLATEOBJ* colours,
                      RECTL* area, POINTL* corner, POINTL*, BRUSHOBJ* brush, POINTL* brushOrigin,
                      ROP4 operation) {
  const auto fill = fillOf(brush, brushOrigin);
  if (from) {
    const POINTL at = corner ? *corner : POINTL{};
    const RECTL part{at.x, at.y, at.x + area->right - area->left, at.y + area->bottom - area->top};
    return stretch(toRecord, from, mask, clip, colours, *area, part, COLORONCOLOR, fill, operation);
  }
  const Target to(toRecord);
  if (!to) return FALSE;
  if (mask) return fail(ERROR_INVALID_PARAMETER);
  to->fill(to.clip(clip), areaOf(*area), fill, static_cast<raster::Operation>(operation & 0xFF));
  return TRUE;
}

// The shift takes SRCCOPY, 0x00CC0020, to 0xCC, the byte that stretch keeps. This operation needs
// no brush, so none is passed.
BOOL WINAPI EngCopyBits(SURFOBJ* to, SURFOBJ* from, CLIPOBJ* clip, XLATEOBJ* colours, RECTL* area,
                        POINTL* corner) {
  return EngBitBlt(to, from, nullptr, clip, colours, area, corner, nullptr, nullptr, nullptr, SRCCOPY >> 16);
}

// SRCCOPY reads no brush, but the fill still carries the halftone origin to the copy.
BOOL WINAPI EngStretchBlt(SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip, XLATEOBJ* colours,
                          COLORADJUSTMENT* adjustment, POINTL* origin, RECTL* area, RECTL* part, POINTL*,
                          ULONG mode) {
  gdi::Fill fill;
  if (origin) fill.origin = {origin->x, origin->y};
  return stretch(to, from, mask, clip, colours, *area, *part, mode, fill, SRCCOPY >> 16, adjustment);
}

// As the operation may involve the brush here, the origin is set on the brush's fill.
BOOL WINAPI EngStretchBltROP(SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip, XLATEOBJ* colours,
                             COLORADJUSTMENT* adjustment, POINTL* origin, RECTL* area, RECTL* part, POINTL*,
                             ULONG mode, BRUSHOBJ* brush, DWORD operation) {
  return stretch(to, from, mask, clip, colours, *area, *part, mode, fillOf(brush, origin), operation,
                 adjustment);
}

BOOL WINAPI EngTextOut(SURFOBJ* toRecord, STROBJ* text, FONTOBJ* font, CLIPOBJ* clipRecord, RECTL* extra,
                       RECTL* paper, BRUSHOBJ* brush, BRUSHOBJ* paperBrush, POINTL* brushOrigin, MIX mix) {
  const Target to(toRecord);
  if (!to) return FALSE;
  const auto& clip = to.clip(clipRecord);
  const auto operation = gdi::binaryOperation(static_cast<int>(mix & 0xFF));
  // The paper comes first, or it would cover the lines and letters. It is painted with kBrush,
  // whatever the mix says.
  if (paper) to->fill(clip, areaOf(*paper), fillOf(paperBrush, brushOrigin), raster::Operation::kBrush);
  const auto fill = fillOf(brush, brushOrigin);
  // The list has no count: it ends at its first empty rectangle, which must therefore be present.
  // A null list draws nothing.
  for (; extra && !areaOf(*extra).isEmpty(); ++extra) to->fill(clip, areaOf(*extra), fill, operation);
  const auto* written = static_cast<TextObject*>(text);
  // A call may draw rectangles alone. Returning here keeps the font and the glyph positions, which
  // such a call need not supply, from being read.
  if (written->cGlyphs == 0) return TRUE;
  const auto& known = static_cast<FontObject*>(font)->font();
  std::vector<int> advances(text->cGlyphs);
  // From the first one, so that rounded places of a turned text do not add up.
  int gone = 0;
  // The exchange stores the new distance from the first glyph and returns the previous one. If the
  // distances are 7 and 15, the advances become 7 and 8. The last glyph has no successor, so its
  // advance stays 0.
  for (ULONG i = 1; i < text->cGlyphs; ++i) {
    const POINTL &first = text->pgp->ptl, &place = text->pgp[i].ptl;
    const int before = std::exchange(gone, known->letters().along({place.x - first.x, place.y - first.y}));
    advances[i - 1] = gone - before;
  }
  // The brush gives the letters only its colour. The lines under or through them are the extra
  // rectangles drawn above, so write is told not to expect to add them.
  to->write(clip, {.font = known,
                   .characters = {text->pwszOrg, text->cGlyphs},
                   .advances = advances,
                   .start = {text->pgp->ptl.x, text->pgp->ptl.y},
                   .colour = fill.colour,
                   .isUnderlinedByOthers = true});
  return TRUE;
}

BOOL WINAPI EngFillPath(SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, BRUSHOBJ* brush, POINTL* brushOrigin,
                        MIX mix, FLONG options) {
  const auto inside = fillOf(brush, brushOrigin);
  return draw(to, path, clip, &inside, options, nullptr, mix);
}

BOOL WINAPI EngStrokePath(SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ*, BRUSHOBJ* brush,
                          POINTL* brushOrigin, LINEATTRS* attributes, MIX mix) {
  const Line line(brush, brushOrigin, *attributes);
  return draw(to, path, clip, nullptr, 0, &*line.stroke, mix);
}

// Both brushes share one origin and one mix, and the fill and outline reach the surface in a
// single call.
BOOL WINAPI EngStrokeAndFillPath(SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ*, BRUSHOBJ* stroke,
                                 LINEATTRS* attributes, BRUSHOBJ* fill, POINTL* brushOrigin, MIX mix,
                                 FLONG options) {
  const Line line(stroke, brushOrigin, *attributes);
  const auto inside = fillOf(fill, brushOrigin);
  return draw(to, path, clip, &inside, options, &*line.stroke, mix);
}
