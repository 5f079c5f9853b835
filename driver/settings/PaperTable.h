#pragma once
#include <windows.h>

#include <span>

namespace kiv {

// Kinds of paper, as bits. The preferences know envelopes, banners and borderless paper.
constexpr DWORD kEnvelope = 0x80000000;
constexpr DWORD kBanner = 0x40000000;
// May be printed upside down, where the printer has less room at one edge.
constexpr DWORD kTurnable = 0x20000000;
constexpr DWORD kBorderless = 0x10000000;
constexpr DWORD kCustomSize = 0x08000000;
constexpr DWORD kPreferencesCategories = kEnvelope | kBanner | kBorderless;

// Sizes that others name, too.
constexpr int kLetterBanner = 274, kA4Banner = 275;
constexpr int kLetterBorderless = 296, kA4Borderless = 297, kPhotoBorderless = 301;
constexpr int kHagaki = 300;

/// A size of paper that the printer takes. Lengths are in 1/1200 inch.
///
/// A new size is one row in PaperTable.cpp and one in ui/prefs/paper/PaperSizeList.cpp, whose option stands in
/// ui/util/options/options.def and whose text in ui/prefs/resources/; a borderless one is also listed in
/// ui/prefs/layout/BorderlessPropPage.cpp.
struct Paper {
  int code;                               // as in dmPaperSize
  int name;                               // a text of the preferences
  int portraitPicture, landscapePicture;  // of theirs, too
  int width, length;
  struct {
    int top, bottom, left, right;
  } margins;
  DWORD categories;
  int engineNumber;

  /// In their order. The custom size, which is the last, has the width and length that a person has typed.
  static std::span<const Paper> all();
  /// The highest bit of a code marks how it is printed, not what it is. Null for a size that the printer does not know.
  static const Paper* find(int code);
  /// Letter for those.
  static const Paper& get(int code);
};

}  // namespace kiv
