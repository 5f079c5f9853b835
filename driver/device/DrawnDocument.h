#pragma once
#include <winddi.h>
#include <windows.h>

namespace kiv {

struct PDEV;

/// What the driver makes of the calls for a document. There are two kinds:
///
///   JournalDocument    in the program that draws: each call is written down, and played when the printer is ready
///   RenderedDocument   where the pages are made: drawn into bands, whose lines go to the print engine
///
/// Its functions are those of winddi.h, called with a device that is known to be right. What belongs to the document, such as
/// its engine, lies in the object, and ends with it.
class DrawnDocument {
public:
  virtual ~DrawnDocument() = default;

  /// From now on it is drawn on another device. False when it can't be.
  virtual BOOL move(PDEV& from, PDEV& to) = 0;

  virtual HSURF enableSurface(PDEV& device) = 0;
  virtual void disableSurface(PDEV& device) = 0;

  virtual BOOL startDoc(PDEV& device, SURFOBJ* surface, LPWSTR name, DWORD job) = 0;
  virtual BOOL startPage(PDEV& device, SURFOBJ* surface) = 0;
  virtual BOOL sendPage(PDEV& device, SURFOBJ* surface) = 0;
  virtual BOOL endDoc(PDEV& device, SURFOBJ* surface, FLONG flags) = 0;
  virtual ULONG escape(PDEV& device, SURFOBJ* surface, ULONG code, ULONG inputSize, PVOID input,
                       ULONG outputSize, PVOID output) = 0;

  virtual BOOL realizeBrush(PDEV& device, BRUSHOBJ* brush, SURFOBJ* target, SURFOBJ* pattern, SURFOBJ* mask,
                            XLATEOBJ* colours, ULONG hatch) = 0;
  virtual BOOL strokePath(PDEV& device, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ* transform,
                          BRUSHOBJ* brush, POINTL* brushOrigin, LINEATTRS* line, MIX mix) = 0;
  virtual BOOL fillPath(PDEV& device, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, BRUSHOBJ* brush,
                        POINTL* brushOrigin, MIX mix, FLONG options) = 0;
  virtual BOOL strokeAndFillPath(PDEV& device, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ* transform,
                                 BRUSHOBJ* stroke, LINEATTRS* line, BRUSHOBJ* fill, POINTL* brushOrigin,
                                 MIX fillMix, FLONG options) = 0;
  virtual BOOL bitBlt(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                      XLATEOBJ* colours, RECTL* area, POINTL* corner, POINTL* maskCorner, BRUSHOBJ* brush,
                      POINTL* brushOrigin, ROP4 operation) = 0;
  virtual BOOL copyBits(PDEV& device, SURFOBJ* to, SURFOBJ* from, CLIPOBJ* clip, XLATEOBJ* colours,
                        RECTL* area, POINTL* corner) = 0;
  virtual BOOL stretchBlt(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                          XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin, RECTL* area,
                          RECTL* part, POINTL* maskCorner, ULONG mode) = 0;
  virtual BOOL stretchBltRop(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                             XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin,
                             RECTL* area, RECTL* part, POINTL* maskCorner, ULONG mode, BRUSHOBJ* brush,
                             DWORD operation) = 0;
  virtual BOOL textOut(PDEV& device, SURFOBJ* to, STROBJ* text, FONTOBJ* font, CLIPOBJ* clip, RECTL* extra,
                       RECTL* paper, BRUSHOBJ* brush, BRUSHOBJ* paperBrush, POINTL* brushOrigin, MIX mix) = 0;
};

}  // namespace kiv
