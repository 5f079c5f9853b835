#pragma once
#include <winddi.h>
#include <windows.h>

#include <cstring>
#include <memory>
#include <optional>
#include <span>
#include <string_view>

namespace kiv {

struct PDEV;

/// What is drawn on. It belongs to the device: when a document goes on with other settings, the next device has another
/// one.
class DeviceSurface {
public:
  virtual ~DeviceSurface() = default;
};

/// What a program, the driver's windows or a print processor ask of the driver itself.
struct EscapeCall {
  static constexpr ULONG kNotSupported = 0, kDone = 1, kBadArguments = 0xFFFFFFFF;

  ULONG code;
  std::string_view input;
  std::span<char> output;

  /// Nothing when the input is shorter.
  template <class Value>
  std::optional<Value> read(size_t offset = 0) const {
    Value value;
    if (input.size() < offset + sizeof value) return {};
    std::memcpy(&value, input.data() + offset, sizeof value);
    return value;
  }
  /// False when there is no room for it.
  template <class Value>
  bool answer(const Value& value) const {
    if (output.size() < sizeof value) return false;
    std::memcpy(output.data(), &value, sizeof value);
    return true;
  }
};

/// What the driver makes of the calls for a document. There are two kinds:
///
///   JournalDocument    in the program that draws: each call is written down, and played when the printer is ready
///   RenderedDocument   where the pages are made: drawn into bands, whose lines go to the print engine
///
/// Its functions are those of winddi.h, called with a device that is known to be right. What belongs to the document,
/// such as its engine, lies in the object, and ends with it. They may raise: the caller gets FALSE and the code.
class DrawnDocument {
public:
  virtual ~DrawnDocument() = default;

  virtual bool isJournal() const { return false; }
  /// What the spooler calls it.
  virtual std::u16string_view datatype() const { return u"RAW"; }

  /// From now on it is drawn on another device, whose settings it may change. False when it can't be: then it stays.
  virtual BOOL move(PDEV& from, PDEV& to) = 0;
  /// Makes the device's surface.
  virtual HSURF DrvEnableSurface(PDEV& device) = 0;

  virtual BOOL DrvStartDoc(PDEV& device, SURFOBJ* surface, LPWSTR name, DWORD job) = 0;
  virtual BOOL DrvStartPage(PDEV& device, SURFOBJ* surface) = 0;
  /// Only of surfaces that hold a part of the page at a time.
  virtual BOOL DrvStartBanding(PDEV&, SURFOBJ*, POINTL*) { return FALSE; }
  virtual BOOL DrvNextBand(PDEV&, SURFOBJ*, POINTL*) { return FALSE; }
  virtual BOOL DrvSendPage(PDEV& device, SURFOBJ* surface) = 0;
  virtual BOOL DrvEndDoc(PDEV& device, SURFOBJ* surface, FLONG flags) = 0;
  /// Only those that mean something else to each kind: see Escapes.cpp.
  virtual ULONG DrvEscape(PDEV& device, const EscapeCall& call) = 0;

  // How its pages are drawn: by the system on the device's surface, unless a document does otherwise.

  virtual BOOL DrvRealizeBrush(PDEV& device, BRUSHOBJ* brush, SURFOBJ* target, SURFOBJ* pattern,
                               SURFOBJ* mask, XLATEOBJ* colours, ULONG hatch);
  virtual BOOL DrvStrokePath(PDEV& device, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ* transform,
                             BRUSHOBJ* brush, POINTL* brushOrigin, LINEATTRS* line, MIX mix);
  virtual BOOL DrvFillPath(PDEV& device, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, BRUSHOBJ* brush,
                           POINTL* brushOrigin, MIX mix, FLONG options);
  virtual BOOL DrvStrokeAndFillPath(PDEV& device, SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip,
                                    XFORMOBJ* transform, BRUSHOBJ* stroke, LINEATTRS* line, BRUSHOBJ* fill,
                                    POINTL* brushOrigin, MIX fillMix, FLONG options);
  virtual BOOL DrvBitBlt(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                         XLATEOBJ* colours, RECTL* area, POINTL* corner, POINTL* maskCorner, BRUSHOBJ* brush,
                         POINTL* brushOrigin, ROP4 operation);
  virtual BOOL DrvCopyBits(PDEV& device, SURFOBJ* to, SURFOBJ* from, CLIPOBJ* clip, XLATEOBJ* colours,
                           RECTL* area, POINTL* corner);
  virtual BOOL DrvStretchBlt(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                             XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin,
                             RECTL* area, RECTL* part, POINTL* maskCorner, ULONG mode);
  virtual BOOL DrvStretchBltROP(PDEV& device, SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                                XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin,
                                RECTL* area, RECTL* part, POINTL* maskCorner, ULONG mode, BRUSHOBJ* brush,
                                DWORD operation);
  /// `text` and `font` are never null.
  virtual BOOL DrvTextOut(PDEV& device, SURFOBJ* to, STROBJ* text, FONTOBJ* font, CLIPOBJ* clip, RECTL* extra,
                          RECTL* paper, BRUSHOBJ* brush, BRUSHOBJ* paperBrush, POINTL* brushOrigin, MIX mix);
};

}  // namespace kiv
