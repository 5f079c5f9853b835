// How a page is drawn: by the system, on the bitmap of the band.

#include "driver/render/Brushes.h"
#include "driver/render/RenderedDocument.h"

namespace kiv {
namespace {

/// Pages of one ink need their pictures mixed of dots.
bool isMixed(const PDEV& device) {
  // copyBits, stretchBlt and stretchBltRop ask this to decide whether the system has to halftone.
  // The other calls go to the system unchanged, whatever the output format.
  return device.setup.outputFormat == 4;
}

}  // namespace

BOOL RenderedDocument::realizeBrush(PDEV& device, BRUSHOBJ* brush, SURFOBJ*, SURFOBJ* pattern, SURFOBJ*,
                                    XLATEOBJ* colours, ULONG hatch) {
  // The namespace has to be named, since the member of the same name hides the free function. Of
  // the device only the resolution matters; the target and the mask are not used.
  return kiv::realizeBrush(device.setup.resolution, brush, pattern, colours, hatch);
}

BOOL RenderedDocument::strokePath(PDEV&, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ* transform,
                                  BRUSHOBJ* brush, POINTL* brushOrigin, LINEATTRS* line, MIX mix) {
  // The device is not needed here: the path goes to the system just as it came, and its result
  // goes back as the answer.
  return EngStrokePath(to, path, clip, transform, brush, brushOrigin, line, mix);
}

BOOL RenderedDocument::fillPath(PDEV&, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, BRUSHOBJ* brush,
                                POINTL* brushOrigin, MIX mix, FLONG options) {
  return EngFillPath(to, path, clip, brush, brushOrigin, mix, options);
}

BOOL RenderedDocument::strokeAndFillPath(PDEV&, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip,
                                         XFORMOBJ* transform, BRUSHOBJ* stroke, LINEATTRS* line,
                                         BRUSHOBJ* fill, POINTL* brushOrigin, MIX fillMix, FLONG options) {
  // Stroke and fill stay one call, with a brush for each but a common origin and one mix, which is
  // the fill's.
  return EngStrokeAndFillPath(to, path, clip, transform, stroke, line, fill, brushOrigin, fillMix, options);
}

BOOL RenderedDocument::bitBlt(PDEV&, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                              XLATEOBJ* colours, RECTL* area, POINTL* corner, POINTL* maskCorner,
                              BRUSHOBJ* brush, POINTL* brushOrigin, ROP4 operation) {
  // No stretching mode can be given here, so isMixed is not asked, and the raster operation is
  // passed on as it is.
  return EngBitBlt(to, from, mask, clip, colours, area, corner, maskCorner, brush, brushOrigin, operation);
}

BOOL RenderedDocument::copyBits(PDEV& device, SURFOBJ* to, SURFOBJ* from, CLIPOBJ* clip, XLATEOBJ* colours,
                                RECTL* area, POINTL* corner) {
  constexpr ULONG kWhite = 0xFFFFFF;
  // A device surface has no bits that could be read, so the area becomes white instead. This has
  // to come before the calls that read from the source.
  if (from->iType == STYPE_DEVICE) return EngEraseSurface(to, area, kWhite);
  // Pages that are not mixed get a plain copy, which leaves the colours to the translation alone.
  if (!isMixed(device)) return EngCopyBits(to, from, clip, colours, area, corner);
  // A fixed origin for the halftone keeps the dots of pictures that are copied side by side in
  // step.
  POINTL origin{};
  // The source part is as large as the area, so nothing is scaled. With corner (10, 20) and an
  // area from (100, 50) to (300, 150) it runs from (10, 20) to (210, 120).
  RECTL part{corner->x, corner->y, corner->x + area->right - area->left,
             corner->y + area->bottom - area->top};
  // Stretching at 1:1 is used for its mode: EngCopyBits has no parameter that asks for halftones.
  return EngStretchBlt(to, from, nullptr, clip, colours, nullptr, &origin, area, &part, nullptr, HALFTONE);
}

BOOL RenderedDocument::stretchBlt(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                                  XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin,
                                  RECTL* area, RECTL* part, POINTL* maskCorner, ULONG mode) {
  // On mixed pages the caller's mode gives way to HALFTONE; on others it is kept.
  return EngStretchBlt(to, from, mask, clip, colours, adjustment, halftoneOrigin, area, part, maskCorner,
                       isMixed(device) ? HALFTONE : mode);
}

BOOL RenderedDocument::stretchBltRop(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                                     XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin,
                                     RECTL* area, RECTL* part, POINTL* maskCorner, ULONG mode,
                                     BRUSHOBJ* brush, DWORD operation) {
  // The same choice of mode as in stretchBlt, with the brush and the raster operation passed
  // along.
  return EngStretchBltROP(to, from, mask, clip, colours, adjustment, halftoneOrigin, area, part, maskCorner,
                          isMixed(device) ? HALFTONE : mode, brush, operation);
}

BOOL RenderedDocument::textOut(PDEV&, SURFOBJ* to, STROBJ* text, FONTOBJ* font, CLIPOBJ* clip, RECTL* extra,
                               RECTL* paper, BRUSHOBJ* brush, BRUSHOBJ* paperBrush, POINTL* brushOrigin,
                               MIX mix) {
  return EngTextOut(to, text, font, clip, extra, paper, brush, paperBrush, brushOrigin, mix);
}

}  // namespace kiv
