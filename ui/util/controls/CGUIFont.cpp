/*
 * Keeps one font description and builds the GDI font anew from it after each change. The
 * constructor starts with the stock GUI font and replaces height, character set and face by texts
 * of the settings library. The setters change their part of the description and leave the rest.
 */
#include "ui/util/controls/CGUIFont.h"

#include <cstdlib>
#include <cstring>

namespace kiv {

IMPLEMENT_DYNAMIC(CGUIFont, CObject)

namespace {

enum SettingsText : UINT { kPointSize = 8004, kFace = 8009, kCharacterSet = 8010 };

// The name must match exactly, case included; an unknown or empty one gives DEFAULT_CHARSET.
BYTE characterSet(const CString& name) {
  static constexpr struct {
    LPCSTR name;
    BYTE value;
  } kSets[] = {{"ANSI_CHARSET", 0},     {"BALTIC_CHARSET", 186},     {"CHINESEBIG5_CHARSET", 136},
               {"DEFAULT_CHARSET", 1},  {"EASTEUROPE_CHARSET", 238}, {"GB2312_CHARSET", 134},
               {"GREEK_CHARSET", 161},  {"HANGUL_CHARSET", 129},     {"MAC_CHARSET", 77},
               {"OEM_CHARSET", 255},    {"RUSSIAN_CHARSET", 204},    {"SHIFTJIS_CHARSET", 128},
               {"SYMBOL_CHARSET", 2},   {"TURKISH_CHARSET", 162},    {"HEBREW_CHARSET", 177},
               {"ARABIC_CHARSET", 178}, {"THAI_CHARSET", 222}};
  for (const auto& set : kSets)
    if (name == set.name) return set.value;
  return DEFAULT_CHARSET;
}

void copyFace(LOGFONTA& description, const CString& face) {
  // Clearing all 32 bytes and copying at most 31 keeps the name terminated; a longer one is cut.
  std::memset(description.lfFaceName, 0, LF_FACESIZE);
  std::strncpy(description.lfFaceName, face, LF_FACESIZE - 1);
}

}  // namespace

CGUIFont::CGUIFont() {
  settings_.findOrTell();
  ::GetObjectA(::GetStockObject(DEFAULT_GUI_FONT), sizeof description_, &description_);
  // The text is in whole points: "8" becomes 80. Text that does not start with a number gives 0.
  description_.lfHeight = std::atoi(settings_.getString(kPointSize)) * 10;
  description_.lfCharSet = characterSet(settings_.getString(kCharacterSet));
  copyFace(description_, settings_.getString(kFace));
  create();
}

// lfHeight is taken as tenths of a point here, not as the logical units that LOGFONT usually
// holds.
void CGUIFont::SetLogFont(const LOGFONTA& description) {
  description_ = description;
  create();
}
void CGUIFont::SetHeight(int tenthsOfPoint) {
  description_.lfHeight = tenthsOfPoint;
  create();
}
void CGUIFont::SetTypeFaceName(const CString& face) {
  copyFace(description_, face);
  create();
}
void CGUIFont::SetBold(BOOL isBold) {
  isBold_ = isBold != FALSE;
  description_.lfWeight = isBold ? FW_BOLD : FW_NORMAL;
  create();
}
void CGUIFont::SetUnderline(BOOL isUnderlined) {
  description_.lfUnderline = isUnderlined != FALSE;
  create();
}

}  // namespace kiv
