#include "ui/util/controls/transbkstatic.h"

#include <cstring>

#include "ui/util/links/CountryLanguage.h"

namespace kiv {

static bool isUserLanguageRightToLeft() {
  char locale[9], language[17];
  Get32CountryLanguage(locale, language);
  return !std::strcmp(language, "ARABIC") || !std::strcmp(language, "HEBREW");
}

IMPLEMENT_DYNAMIC(transbkstatic, CStatic)
BEGIN_MESSAGE_MAP(transbkstatic, CStatic)
  ON_WM_PAINT()
  ON_WM_LBUTTONDOWN()
END_MESSAGE_MAP()

void transbkstatic::prepare(CDC& dc) {
  if (fillsLetters_) {
    dc.SetBkMode(OPAQUE);
    dc.SetBkColor(letterGround_);
  }
  if (!std::exchange(isLanguageKnown_, true) && isUserLanguageRightToLeft()) alignment_ |= DT_RTLREADING;
  // Labels whose texts do not wrap.
  if (GetStyle() & 0x0C) alignment_ |= DT_SINGLELINE | DT_BOTTOM;
}

void transbkstatic::OnLButtonDown(UINT, CPoint point) {
  if (movesParent_) moveParent(point);
  Default();
}

}  // namespace kiv
