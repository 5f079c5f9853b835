#include "ui/prefs/window/PageBackground.h"

#include "ui/prefs/Preferences.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/dialogs/realizePalette.h"

namespace kiv {

constexpr int kBehindCaption = 5, kRoomMargin = 10;

PageBackground::PageBackground(CWnd& page, CDC* target) : CMemDC(target), page_(page) {
  CRect area;
  page.GetClientRect(area);
  FillSolidRect(area, GetSysColor(COLOR_BTNFACE));
}

PageBackground::PageBackground(CWnd& page, CDC* target, CPalette256& palette) : PageBackground(page, target) {
  usePalette(*this, palette);
}

void PageBackground::drawGroove(int left, int right, int y) {
  FillSolidRect(left, y, right - left, 1, GetSysColor(COLOR_BTNSHADOW));
  FillSolidRect(left, y + 1, right - left, 1, GetSysColor(COLOR_BTNHIGHLIGHT));
}

void PageBackground::drawUprightGroove(int x, int top, int bottom) {
  FillSolidRect(x, top, 1, bottom - top, GetSysColor(COLOR_BTNSHADOW));
  FillSolidRect(x + 1, top, 1, bottom - top, GetSysColor(COLOR_BTNHIGHLIGHT));
}

void PageBackground::drawOpenFrame(const CRect& button, int right) {
  const int left = button.left - 2, top = button.top - 2;
  const COLORREF shadow = GetSysColor(COLOR_BTNSHADOW);
  FillSolidRect(left, top, right - left, 1, shadow);
  FillSolidRect(left, top, 1, button.bottom - top, shadow);
  FillSolidRect(left, button.bottom, right - left, 1, GetSysColor(COLOR_BTNHIGHLIGHT));
}

int PageBackground::textWidth(CWnd& caption, CFont* font) {
  CString text;
  caption.GetWindowText(text);
  SelectObject(font);
  const int width = GetTextExtent(text).cx;
  SelectStockObject(DEFAULT_GUI_FONT);
  return width;
}

bool PageBackground::CaptionHasRoom(CWnd& caption, CFont* font) {
  const int room = placeInParent(caption).Width() - textWidth(caption, font) - kRoomMargin;
  return room >= static_cast<int>(preferences().product.getNumber("IDO_MIN_SEPARATORLINELENGTH"));
}

bool PageBackground::DrawCaptionSeparator(CWnd& caption, CFont* font, const Separator& separator, CWnd* end) {
  if (!CaptionHasRoom(caption, font)) return false;
  const CRect place = placeInParent(caption);
  const int text = textWidth(caption, font) + kBehindCaption, half = place.Height() / 2;
  CRect page;  // with its frame: lines end as far from the edge that people see on dialogs as on pages
  page_.GetWindowRect(page);
  page_.ScreenToClient(page);
  if (page_.GetExStyle() & WS_EX_RTLREADING) {
    const int left = end ? placeInParent(*end).left : page.left;
    drawGroove(left + separator.endMargin, place.right - text, place.bottom - half - separator.rise);
  } else {
    const int right = end ? placeInParent(*end).left : page.right;
    drawGroove(place.left + text, right - separator.endMargin, place.top + half - separator.rise);
  }
  return true;
}

}  // namespace kiv
