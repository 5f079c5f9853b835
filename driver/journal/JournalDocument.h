/*
 * Declares the kind of document that records drawing calls instead of making pixels. The system's
 * calls arrive as Drv methods, each with the device whose setup holds at that moment. Between
 * DrvStartDoc() and DrvEndDoc() they work on document_, and the drawing methods reach the current
 * page's journal::Drawing through page(). What escapes leave behind, such as fonts and an
 * instruction, waits in the fields until drawing or the document's end needs it.
 */
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "driver/device/DrawnDocument.h"
#include "driver/journal/Document.h"

namespace kiv {

/// Writes down what a program draws, in the program's own process. The spooler keeps it until the printer is ready.
class JournalDocument : public DrawnDocument {
public:
  explicit JournalDocument(HANDLE printer);

  bool isJournal() const override { return true; }
  // Depends on isRaw_, so the answer may change once the program has sent WRITEQEMFTOFILE.
  std::u16string_view datatype() const override { return isRaw_ ? u"RAW" : u"QEMF"; }
  // Lets an open document go on when the device is replaced by one with other settings. Succeeds
  // without a document, too.
  BOOL move(PDEV& from, PDEV& to) override;
  HSURF DrvEnableSurface(PDEV& device) override;

  BOOL DrvStartDoc(PDEV& device, SURFOBJ* surface, LPWSTR name, DWORD job) override;
  BOOL DrvStartPage(PDEV& device, SURFOBJ* surface) override;
  // Begins the page itself if that has not happened, then ends it.
  BOOL DrvSendPage(PDEV& device, SURFOBJ* surface) override;
  BOOL DrvEndDoc(PDEV& device, SURFOBJ* surface, FLONG flags) override;
  ULONG DrvEscape(PDEV& device, const EscapeCall& call) override;

  // Gives each brush it realises a number of its own, from 1 upwards.
  BOOL DrvRealizeBrush(PDEV& device, BRUSHOBJ* brush, SURFOBJ* target, SURFOBJ* pattern, SURFOBJ* mask,
                       XLATEOBJ* colours, ULONG hatch) override;
  BOOL DrvStrokePath(PDEV& device, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ* transform,
                     BRUSHOBJ* brush, POINTL* brushOrigin, LINEATTRS* line, MIX mix) override;
  BOOL DrvFillPath(PDEV& device, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, BRUSHOBJ* brush,
                   POINTL* brushOrigin, MIX mix, FLONG options) override;
  BOOL DrvStrokeAndFillPath(PDEV& device, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ* transform,
                            BRUSHOBJ* stroke, LINEATTRS* line, BRUSHOBJ* fill, POINTL* brushOrigin,
                            MIX fillMix, FLONG options) override;
  BOOL DrvBitBlt(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip, XLATEOBJ* colours,
                 RECTL* area, POINTL* corner, POINTL* maskCorner, BRUSHOBJ* brush, POINTL* brushOrigin,
                 ROP4 operation) override;
  BOOL DrvCopyBits(PDEV& device, SURFOBJ* to, SURFOBJ* from, CLIPOBJ* clip, XLATEOBJ* colours, RECTL* area,
                   POINTL* corner) override;
  BOOL DrvStretchBlt(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                     XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin, RECTL* area,
                     RECTL* part, POINTL* maskCorner, ULONG mode) override;
  BOOL DrvStretchBltROP(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                        XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin, RECTL* area,
                        RECTL* part, POINTL* maskCorner, ULONG mode, BRUSHOBJ* brush,
                        DWORD operation) override;
  BOOL DrvTextOut(PDEV& device, SURFOBJ* to, STROBJ* text, FONTOBJ* font, CLIPOBJ* clip, RECTL* extra,
                  RECTL* paper, BRUSHOBJ* brush, BRUSHOBJ* paperBrush, POINTL* brushOrigin, MIX mix) override;

private:
  // Answers the count that now holds, at most 99, which may be less than the wish.
  ULONG setCopyCount(PDEV& device, const EscapeCall& call);
  void setFonts(std::string_view names);

  /// Null without a page.
  journal::Drawing* page();
  void stretch(journal::Drawing& drawing, const SURFOBJ& from, CLIPOBJ* clip, XLATEOBJ* colours,
               const RECT& area, const RECT& part, DWORD operation);
  /// Whether the player has the font, too.
  bool isKnown(FONTOBJ* font) const;

  // The function that document_ writes with has its own copy of this handle, so it must stay open
  // until the document has ended.
  const HANDLE printer_;
  // Read once, when this is made: a later change of the printer's data does not reach a document
  // that is under way.
  const bool mayPack_;
  bool isRaw_ = false;                 // stored and handed on like any other printer's data
  std::vector<std::u16string> fonts_;  // that the player will have, too; in lower case
  std::string instruction_;            // a picture that tells how to turn the paper
  // Not set back by DrvStartDoc(), so two documents of one object do not share brush numbers.
  DWORD nextBrush_ = 0;
  // Empty before DrvStartDoc() and after DrvEndDoc(), even one that failed or was aborted.
  std::optional<journal::Document> document_;
};

}  // namespace kiv
