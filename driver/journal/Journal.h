#pragma once
// A program's drawing, kept until the printer is ready for it. The driver writes such a journal in place of pages, the
// spooler keeps it, and a print processor plays it back through the driver.
//
//   journal = "QEMF" (header options page+)? table
//   page    = settings? page-head state* drawing* media? page-end      the first one has settings
//   record  = type size fields        32 bits each, the lowest byte first; the size counts all of the record
//
// Some records hold a list of further ones, which ends with number 0. The table says where the pages begin and what is
// drawn on each, and the journal's last four bytes are its size: who plays the pages in another order begins there.

#include <windows.h>
#include <wingdi.h>

#include <cstring>
#include <string>
#include <string_view>

namespace kiv::journal {

enum Type : DWORD {
  kPolyBezierTo = 5,
  kPolyLineTo = 6,
  kSetBrushOrigin = 13,
  kTable = 14,
  kSetBackgroundMode = 18,
  kSetFillMode = 19,
  kSetRasterOperation = 20,
  kSetStretchMode = 21,
  kSetTextAlign = 22,
  kSetColourAdjustment = 23,
  kSetTextColour = 24,
  kSetBackColour = 25,
  kMoveTo = 27,
  kSelectObject = 37,
  kCreatePen = 38,
  kCreateBrush = 39,
  kDeleteObject = 40,
  kSetMiterLimit = 58,
  kBeginPath = 59,
  kEndPath = 60,
  kCloseFigure = 61,
  kFillPath = 62,
  kStrokeAndFillPath = 63,
  kStrokePath = 64,
  kSelectClipPath = 67,
  kSelectClipRegion = 75,
  kBitmap = 76,
  kStretchedBitmap = 81,
  kCreateFont = 82,
  kText = 84,
  kCreatePatternBrush = 94,
  kCreateExtendedPen = 95,
  kSettings = 105,
  kPageHead = 106,
  kPattern = 108,
  kMedia = 110,
  kHeader = 112,
  kPageEnd = 115,
  kOptions = 116,
};
/// What holds for the whole document: the header has a list of it.
enum Option : DWORD {
  kCopies = 5,
  kIsTwoSided = 9,  // at which edge: DMDUP_VERTICAL or DMDUP_HORIZONTAL
  kIsCollated = 10,
  kHasFrames = 12,
  kPageValues = 14,  // which of the settings each page has for itself
  kIsLastFirst = 15,
  kHasInstruction = 16,
  kPagesOnSide = 17,    // how many, and the grid in which they lie
  kPosterParts = 18,    // rows and columns, and more
  kBookletSheets = 19,  // in each bundle
  kSkippedParts = 26,   // of a poster: their count, and a bit for each
  kTurnsPages = 46,
};

/// Of a bitmap's type: its bits are packed.
constexpr DWORD kPacked = 0x80000000;

/// What is drawn on a page, as bits.
enum Content : DWORD {
  kGreyOrColour = 1,
  kColour = 2,
  kColourTable = 4,
  kPhoto = 8,
  kTexts = 0x10,
  kGraphics = 0x20,
  kUnusualOperation = 0x40,
};
/// Black and white are nothing special.
constexpr DWORD contentOf(COLORREF colour) {
  const BYTE red = GetRValue(colour), green = GetGValue(colour), blue = GetBValue(colour);
  if (red != green || green != blue) return kGreyOrColour | kColour;
  return red != 0 && red != 0xFF ? DWORD{kGreyOrColour} : 0;
}

/// One to be written. Numbers are kept in as many bytes as their type has.
class Record {
public:
  explicit Record(DWORD type) { *this << type << DWORD{0}; }

  template <class Number>
  requires std::is_trivially_copyable_v<Number> Record& operator<<(const Number& number) {
    bytes_.append(reinterpret_cast<const char*>(&number), sizeof number);
    return *this;
  }
  Record& operator<<(std::string_view bytes) {
    bytes_ += bytes;
    return *this;
  }
  /// One of the records within.
  template <class... Numbers>
  Record& add(DWORD number, const Numbers&... fields) {
    *this << number << static_cast<DWORD>(2 * sizeof number + (0 + ... + sizeof fields));
    static_cast<void>((*this << ... << fields));
    return *this;
  }

  DWORD size() const { return static_cast<DWORD>(bytes_.size()); }
  /// For what is only known once the rest stands.
  void put(size_t offset, DWORD number) { std::memcpy(&bytes_[offset], &number, sizeof number); }
  /// `more`: how much of it follows.
  const std::string& bytes(size_t more = 0) {
    put(sizeof(DWORD), size() + static_cast<DWORD>(more));
    return bytes_;
  }

private:
  std::string bytes_;
};

}  // namespace kiv::journal
