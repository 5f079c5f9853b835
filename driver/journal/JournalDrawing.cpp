// What a program draws, call by call.

#include <algorithm>
#include <cmath>
#include <utility>

#include "driver/device/Pdev.h"
#include "driver/journal/Font.h"
#include "driver/journal/JournalDocument.h"
#include "driver/journal/Recorder.h"
#include "driver/journal/transform.h"
#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"

namespace kiv {
namespace {

using journal::Bitmap;
using journal::Drawing;
using journal::Recorder;

// What an operation of three needs shows in its bits: the brush chooses the half of four, the source every other two.
bool needsBrush(DWORD operation) {
  return (operation >> 4 & 0xF) != (operation & 0xF);
}
bool needsSource(DWORD operation) {
  return (operation >> 2 & 0x33) != (operation & 0x33);
}

BOOL refuse(DWORD failure) {
  SetLastError(failure);
  return FALSE;
}

bool isUpright(const RECT& rect) {
  return rect.left <= rect.right && rect.top <= rect.bottom;
}

bool hasPixels(const SURFOBJ& surface) {
  return surface.iBitmapFormat >= BMF_1BPP && surface.iBitmapFormat <= BMF_32BPP;
}

/// Of the size of `area`, from that corner on.
RECT partAt(const POINTL& corner, const RECT& area) {
  return {corner.x, corner.y, corner.x + area.right - area.left, corner.y + area.bottom - area.top};
}

RECT intersect(const RECT& a, const RECT& b) {
  return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
          std::min(a.bottom, b.bottom)};
}

}  // namespace

journal::Drawing* JournalDocument::page() {
  return document_ && document_->isPageOpen() ? &document_->drawing() : nullptr;
}

// ---- lines and areas ------------------------------------------------------------------------------------

BOOL JournalDocument::DrvStrokePath(PDEV&, SURFOBJ*, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ* transform,
                                    BRUSHOBJ* brush, POINTL* brushOrigin, LINEATTRS* line, MIX mix) {
  Drawing* drawing = page();
  if (!drawing) return FALSE;
  if (!brush) return TRUE;
  Recorder recorder(*drawing);
  recorder.setMix(mix);
  recorder.setBrushOrigin(brushOrigin);
  if (!recorder.selectPen(*line, transform, brush)) return TRUE;
  recorder.DrvDoClipQEMF(clip);
  recorder.DrvCommonPathQEMF(path);
  drawing->drawPath(journal::kStrokePath);
  return TRUE;
}

BOOL JournalDocument::DrvFillPath(PDEV&, SURFOBJ*, PATHOBJ* path, CLIPOBJ* clip, BRUSHOBJ* brush,
                                  POINTL* brushOrigin, MIX mix, FLONG options) {
  Drawing* drawing = page();
  if (!drawing) return FALSE;
  if (!brush) return TRUE;
  Recorder recorder(*drawing);
  recorder.setFillMode(options);
  recorder.setMix(mix);
  recorder.setBrushOrigin(brushOrigin);
  if (!recorder.selectBrush(brush)) return TRUE;
  recorder.DrvDoClipQEMF(clip);
  recorder.setFillMode(options);  // a new clip region has had its own
  recorder.DrvCommonPathQEMF(path);
  drawing->drawPath(journal::kFillPath);
  return TRUE;
}

BOOL JournalDocument::DrvStrokeAndFillPath(PDEV& device, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip,
                                           XFORMOBJ* transform, BRUSHOBJ* stroke, LINEATTRS* line,
                                           BRUSHOBJ* fill, POINTL* brushOrigin, MIX fillMix, FLONG options) {
  constexpr MIX kCopy = R2_COPYPEN << 8 | R2_COPYPEN;
  if (!stroke) return DrvFillPath(device, to, path, clip, fill, brushOrigin, fillMix, options);
  if (!fill) return DrvStrokePath(device, to, path, clip, transform, stroke, brushOrigin, line, kCopy);
  Drawing* drawing = page();
  if (!drawing) return FALSE;
  Recorder recorder(*drawing);
  recorder.setFillMode(options);
  recorder.setMix(fillMix);
  recorder.setBrushOrigin(brushOrigin);
  if (!recorder.selectBrush(fill) || !recorder.selectPen(*line, transform, stroke)) return TRUE;
  recorder.DrvDoClipQEMF(clip);
  recorder.setFillMode(options);
  recorder.DrvCommonPathQEMF(path);
  drawing->drawPath(journal::kStrokeAndFillPath);
  return TRUE;
}

// ---- pictures and rectangles ----------------------------------------------------------------------------

BOOL JournalDocument::DrvBitBlt(PDEV&, SURFOBJ*, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                                XLATEOBJ* colours, RECTL* area, POINTL* corner, POINTL*, BRUSHOBJ* brush,
                                POINTL* brushOrigin, ROP4 operation) {
  constexpr DWORD kLeaveBackground = 0xAA;
  Drawing* drawing = page();
  if (!drawing || mask) return FALSE;
  Recorder recorder(*drawing);
  const DWORD first = operation & 0xFF;
  const bool isPicture = needsSource(first);
  if (isPicture && (!from || !hasPixels(*from))) return refuse(ERROR_INVALID_PIXEL_FORMAT);
  if (needsBrush(first)) {
    if (!brush) return FALSE;
    if (!isPicture)
      drawing->setBackgroundMode((operation >> 8 & 0xFF) == kLeaveBackground ? TRANSPARENT : OPAQUE);
    recorder.setBrushOrigin(brushOrigin);
    if (!recorder.selectBrush(brush)) return TRUE;
  }
  recorder.DrvDoClipQEMF(clip);
  if (isPicture)
    drawing->draw(Bitmap(*from, colours, partAt(*corner, *area)), *area, first, mayPack_);
  else
    drawing->fill(*area, first);
  return TRUE;
}

BOOL JournalDocument::DrvCopyBits(PDEV&, SURFOBJ* to, SURFOBJ* from, CLIPOBJ* clip, XLATEOBJ* colours,
                                  RECTL* area, POINTL* corner) {
  constexpr DWORD kCopy = 0xCC;
  Drawing* drawing = page();
  if (!drawing || !from) return FALSE;
  if (from->iType != STYPE_BITMAP)
    return EngEraseSurface(to, area, 0xFFFFFFFF);  // nobody knows what is there
  if (to->iType != STYPE_DEVICE) return refuse(ERROR_INVALID_PARAMETER);
  if (!isUpright(*area) || !hasPixels(*from)) return refuse(ERROR_INVALID_PIXEL_FORMAT);
  Recorder(*drawing).DrvDoClipQEMF(clip);
  drawing->draw(Bitmap(*from, colours, partAt(*corner, *area)), *area, kCopy, mayPack_);
  return TRUE;
}

/// All but the finest way leaves out dots, and must not mix them.
static DWORD stretchModeOf(const SURFOBJ& from, ULONG mode) {
  return mode == HALFTONE || from.iBitmapFormat == BMF_1BPP ? mode : COLORONCOLOR;
}

BOOL JournalDocument::DrvStretchBlt(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                                    XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin,
                                    RECTL* area, RECTL* part, POINTL* maskCorner, ULONG mode) {
  constexpr DWORD kCopy = 0xCC;
  Drawing* drawing = page();
  if (drawing && stretchModeOf(*from, mode) == COLORONCOLOR) drawing->restateStretchMode(COLORONCOLOR);
  return DrvStretchBltROP(device, to, from, mask, clip, colours, adjustment, halftoneOrigin, area, part,
                          maskCorner, mode, nullptr, kCopy);
}

BOOL JournalDocument::DrvStretchBltROP(PDEV&, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                                       XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin,
                                       RECTL* area, RECTL* part, POINTL* maskCorner, ULONG mode,
                                       BRUSHOBJ* brush, DWORD operation) {
  Drawing* drawing = page();
  if (!drawing || mask) return FALSE;
  if (!hasPixels(*from)) return refuse(ERROR_INVALID_PIXEL_FORMAT);
  if (!isUpright(*area))
    return EngStretchBlt(to, from, mask, clip, colours, adjustment, halftoneOrigin, area, part, maskCorner,
                         mode);
  drawing->setStretchMode(stretchModeOf(*from, mode));
  if (mode == HALFTONE) drawing->restateBrushOrigin(halftoneOrigin ? *halftoneOrigin : POINT{});
  if (adjustment) drawing->setColourAdjustment(*adjustment);
  if (brush && !Recorder(*drawing).selectBrush(brush)) return TRUE;
  stretch(*drawing, *from, clip, colours, *area, *part, operation);
  return TRUE;
}

void JournalDocument::stretch(Drawing& drawing, const SURFOBJ& from, CLIPOBJ* clip, XLATEOBJ* colours,
                              const RECT& area, const RECT& part, DWORD operation) {
  const int64_t areaWidth = area.right - area.left, areaHeight = area.bottom - area.top;
  const LONG partWidth = part.right - part.left, partHeight = part.bottom - part.top;
  if (!clip || clip->iDComplexity == DC_COMPLEX) {
    Recorder(drawing).DrvDoClipQEMF(clip);
    const RECT rows = {0, part.top, from.sizlBitmap.cx, part.bottom};
    drawing.stretch(Bitmap(from, colours, rows), part.left, partWidth, area, operation, mayPack_);
    return;
  }
  // What is cut off need not be stored: whole pixels stay.
  drawing.removeClip();
  const RECT seen = clip->iDComplexity == DC_RECT ? intersect(clip->rclBounds, area) : area;
  if (seen.left >= seen.right || seen.top >= seen.bottom) return;
  // Of pictures that are enlarged a thousand times, too.
  auto scale = [](int64_t length, LONG to, int64_t from) { return static_cast<LONG>(length * to / from); };
  const LONG left = part.left + scale(seen.left - area.left, partWidth, areaWidth);
  const LONG top = part.top + scale(seen.top - area.top, partHeight, areaHeight);
  const LONG width = scale(seen.right - seen.left, partWidth, areaWidth);
  const LONG height = scale(seen.bottom - seen.top, partHeight, areaHeight);
  const RECT cut = {left, top, left + std::max(width, 1), top + std::max(height, 1)};
  drawing.stretch(Bitmap(from, colours, cut), 0, cut.right - cut.left, seen, operation, mayPack_);
}

// ---- texts ----------------------------------------------------------------------------------------------

namespace {

std::vector<GLYPHPOS> glyphsOf(STROBJ* text) {
  if (text->pgp) return {text->pgp, text->pgp + text->cGlyphs};
  std::vector<GLYPHPOS> all;
  STROBJ_vEnumStart(text);
  for (bool isMore = true; isMore;) {
    ULONG count = 0;
    GLYPHPOS* glyphs = nullptr;
    isMore = STROBJ_bEnum(text, &count, &glyphs);
    all.insert(all.end(), glyphs, glyphs + count);
  }
  return all;
}

/// From each to the next one. Nothing follows the last.
std::vector<DWORD> advancesOf(const std::vector<GLYPHPOS>& glyphs, ULONG fixed) {
  std::vector<DWORD> advances(glyphs.size());
  for (size_t i = 0; i + 1 < glyphs.size(); ++i) {
    const POINTL from = glyphs[i].ptl, to = glyphs[i + 1].ptl;
    advances[i] = fixed ? fixed : static_cast<DWORD>(std::lround(std::hypot(to.x - from.x, to.y - from.y)));
  }
  return advances;
}

COLORREF colourOf(const BRUSHOBJ& brush) {
  return brush.iSolidColor == kNoSolidColor ? 0 : brush.iSolidColor;
}

void fill(Recorder& recorder, Drawing& drawing, const RECT& rect, BRUSHOBJ* brush) {
  constexpr DWORD kPaint = 0xF0;
  if (brush && recorder.selectBrush(brush)) drawing.fill(rect, kPaint);
}

/// For fonts that a player may not have.
void drawOutlines(Recorder& recorder, Drawing& drawing, const std::vector<GLYPHPOS>& glyphs, FONTOBJ* font) {
  drawing.setFillMode(WINDING);
  for (GLYPHPOS glyph : glyphs) {
    void* outline = nullptr;
    if (FONTOBJ_cGetGlyphs(font, FO_PATHOBJ, 1, &glyph.hg, &outline) != 1 || !outline)
      throwLastError("no outline of a letter");
    PATHOBJ* path = static_cast<GLYPHDEF*>(outline)->ppo;
    if (!path->cCurves) continue;
    recorder.DrvCommonPathQEMF(path, glyph.ptl);
    drawing.drawPath(journal::kFillPath, journal::kTexts);
  }
}

}  // namespace

bool JournalDocument::isKnown(FONTOBJ* font) const {
  return font->flFontType & FO_TYPE_DEVICE ||
         std::ranges::find(fonts_, toLower(journal::familyOf(font))) != fonts_.end();
}

BOOL JournalDocument::DrvTextOut(PDEV&, SURFOBJ*, STROBJ* text, FONTOBJ* font, CLIPOBJ* clip, RECTL* extra,
                                 RECTL* paper, BRUSHOBJ* brush, BRUSHOBJ* paperBrush, POINTL* brushOrigin,
                                 MIX mix) {
  Drawing* drawing = page();
  if (!drawing || !FONTOBJ_pifi(font)) return FALSE;
  const std::vector<GLYPHPOS> glyphs = glyphsOf(text);
  if (glyphs.empty()) return FALSE;
  Recorder recorder(*drawing);
  drawing->add(journal::kTexts);
  if (text->pwszOrg && isKnown(font)) {
    drawing->selectFont(font->iUniq, [font] { return journal::describeFont(font); });
    drawing->setBackgroundMode(TRANSPARENT);
    drawing->setRasterOperation(mix & 0xFF);
    if (paper) drawing->setBackColour(colourOf(*paperBrush));
    drawing->setTextColour(colourOf(*brush));
    recorder.DrvDoClipQEMF(clip);
    drawing->drawText({text->pwszOrg, glyphs.size()}, advancesOf(glyphs, text->ulCharInc), glyphs[0].ptl,
                      paper);
  } else {
    recorder.DrvDoClipQEMF(clip);
    drawing->setBackgroundMode(TRANSPARENT);
    drawing->setRasterOperation(mix & 0xFF);
    recorder.setBrushOrigin(brushOrigin);
    if (paper) fill(recorder, *drawing, *paper, paperBrush);
    if (recorder.selectBrush(brush)) drawOutlines(recorder, *drawing, glyphs, font);
  }
  // Underlines and the like; an empty one ends them.
  for (; extra && extra->left < extra->right; ++extra) fill(recorder, *drawing, *extra, brush);
  return TRUE;
}

}  // namespace kiv
