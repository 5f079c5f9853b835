/*
 * Carries out a document's drawing calls by handing them to the system's Eng functions, which draw
 * on the target surface. Most calls go through with their arguments unchanged, under a log scope,
 * and return what the system returns. The device matters in two cases: with one ink, copied and
 * stretched pictures are halftoned, and a brush is built for the device's resolution. A document
 * that draws in another way overrides the function concerned.
 */
#include "driver/device/DrawnDocument.h"

#include "driver/device/Pdev.h"
#include "driver/render/Brushes.h"
#include "driver/render/DriverLog.h"

namespace kiv {
namespace {

/// On pages of one ink, pictures are mixed of dots.
ULONG chooseStretching(const PDEV& device, ULONG wanted) {
  return device.setup.isBlackAndWhite() ? ULONG{HALFTONE} : wanted;
}

}  // namespace

// The brush is built before memory is asked for, because only the finished value is copied into
// place. The memory belongs to GDI, which frees it without running a destructor, so the brush type
// has to survive a byte copy and own nothing.
BOOL DrawnDocument::DrvRealizeBrush(PDEV& device, BRUSHOBJ* brush, SURFOBJ*, SURFOBJ* pattern, SURFOBJ*,
                                    XLATEOBJ* colours, ULONG hatch) {
  DriverLogScope log("BRUSH:DrvRealizeBrush--", kLogDriverCalls);
  const auto made = makeBrush(device.setup.resolution, pattern, colours, hatch);
  // This code is for a brush that could not be made. When only the allocation gives null, FALSE is
  // returned and the last error stays as the allocation left it.
  if (!made) SetLastError(ERROR_INVALID_PARAMETER);
  void* place = made ? BRUSHOBJ_pvAllocRbrush(brush, sizeof *made) : nullptr;
  if (place) std::memcpy(place, &*made, sizeof *made);
  return place != nullptr;
}

BOOL DrawnDocument::DrvStrokePath(PDEV&, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ* transform,
                                  BRUSHOBJ* brush, POINTL* brushOrigin, LINEATTRS* line, MIX mix) {
  DriverLogScope log("BITBLT:DrvStrokePath--");
  return EngStrokePath(to, path, clip, transform, brush, brushOrigin, line, mix);
}

BOOL DrawnDocument::DrvFillPath(PDEV&, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, BRUSHOBJ* brush,
                                POINTL* brushOrigin, MIX mix, FLONG options) {
  DriverLogScope log("BITBLT:DrvFillPath--");
  return EngFillPath(to, path, clip, brush, brushOrigin, mix, options);
}

BOOL DrawnDocument::DrvStrokeAndFillPath(PDEV&, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip,
                                         XFORMOBJ* transform, BRUSHOBJ* stroke, LINEATTRS* line,
                                         BRUSHOBJ* fill, POINTL* brushOrigin, MIX fillMix, FLONG options) {
  DriverLogScope log("BITBLT:DrvStrokeAndFillPath--");
  return EngStrokeAndFillPath(to, path, clip, transform, stroke, line, fill, brushOrigin, fillMix, options);
}

BOOL DrawnDocument::DrvBitBlt(PDEV&, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                              XLATEOBJ* colours, RECTL* area, POINTL* corner, POINTL* maskCorner,
                              BRUSHOBJ* brush, POINTL* brushOrigin, ROP4 operation) {
  DriverLogScope log("BITBLT:DrvBitBlt--");
  return EngBitBlt(to, from, mask, clip, colours, area, corner, maskCorner, brush, brushOrigin, operation);
}

BOOL DrawnDocument::DrvCopyBits(PDEV& device, SURFOBJ* to, SURFOBJ* from, CLIPOBJ* clip, XLATEOBJ* colours,
                                RECTL* area, POINTL* corner) {
  DriverLogScope log("BITBLT:DrvCopyBits--");
  constexpr ULONG kWhite = 0xFFFFFF;
  // A device-managed surface has no bitmap that GDI could read, so the target area is made white
  // instead. The test has to come first, as both ways of copying below read from the source.
  if (from->iType == STYPE_DEVICE) return EngEraseSurface(to, area, kWhite);
  if (!device.setup.isBlackAndWhite()) return EngCopyBits(to, from, clip, colours, area, corner);
  POINTL origin{};
  // A plain copy has no stretch mode, so with one ink the picture goes through a stretch to its
  // own size, just to be halftoned. Its corner comes from `corner` and its size from `area`:
  // corner (10, 20) and an area of 100..300 by 50..80 give 10..210 by 20..50.
  RECTL part{corner->x, corner->y, corner->x + area->right - area->left,
             corner->y + area->bottom - area->top};
  return EngStretchBlt(to, from, nullptr, clip, colours, nullptr, &origin, area, &part, nullptr, HALFTONE);
}

BOOL DrawnDocument::DrvStretchBlt(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                                  XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin,
                                  RECTL* area, RECTL* part, POINTL* maskCorner, ULONG mode) {
  DriverLogScope log("BITBLT:DrvStretchBlt--");
  return EngStretchBlt(to, from, mask, clip, colours, adjustment, halftoneOrigin, area, part, maskCorner,
                       chooseStretching(device, mode));
}

BOOL DrawnDocument::DrvStretchBltROP(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                                     XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin,
                                     RECTL* area, RECTL* part, POINTL* maskCorner, ULONG mode,
                                     BRUSHOBJ* brush, DWORD operation) {
  DriverLogScope log("BITBLT:DrvStretchBltROP--");
  return EngStretchBltROP(to, from, mask, clip, colours, adjustment, halftoneOrigin, area, part, maskCorner,
                          chooseStretching(device, mode), brush, operation);
}

BOOL DrawnDocument::DrvTextOut(PDEV&, SURFOBJ* to, STROBJ* text, FONTOBJ* font, CLIPOBJ* clip, RECTL* extra,
                               RECTL* paper, BRUSHOBJ* brush, BRUSHOBJ* paperBrush, POINTL* brushOrigin,
                               MIX mix) {
  DriverLogScope log("BITBLT:DrvTextOut--");
  return EngTextOut(to, text, font, clip, extra, paper, brush, paperBrush, brushOrigin, mix);
}

}  // namespace kiv
