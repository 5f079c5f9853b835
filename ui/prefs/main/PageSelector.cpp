/*
 * Turns clicks, arrow keys and calls from its window into a change of page, and paints the tabs
 * that show it. They meet in Select, which stores selection_, has the sheet show the page and
 * repaints. selection_ also decides the picture, the focus frame and which tabs a click can still
 * choose, while hovered_ only colours a caption. Initialize must run first, as it provides the
 * sheet, the pictures and the places of the captions.
 */
#include "ui/prefs/main/PageSelector.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/FitText.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/controls/handCursor.h"

namespace kiv {

IMPLEMENT_DYNAMIC(PageSelector, CGUIButton)
BEGIN_MESSAGE_MAP(PageSelector, CGUIButton)
  ON_WM_MOUSEMOVE()
  ON_WM_LBUTTONDOWN()
  ON_WM_LBUTTONUP()
  ON_WM_SYSCOLORCHANGE()
END_MESSAGE_MAP()

void PageSelector::Initialize(PrinterPropSheet& sheet, const int (&captions)[kTabs]) {
  constexpr UINT kTexts[] = {TXT_QUALITY_TAB, TXT_PAPER_TAB, TXT_LAYOUT_TAB};
  sheet_ = &sheet;
  initialize({}, {}, {}, false);
  loadPictures();
  font_.SetBold(TRUE);
  CClientDC dc(this);
  // Selected before FitText, which must measure in the bold font that Paint uses.
  dc.SelectObject(font_.GetFont());
  for (int i = 0; i < kTabs; ++i) {
    captionPlaces_[i] = placeInParent(*GetParent()->GetDlgItem(captions[i]));
    captions_[i] = FitText(dc, getText(kTexts[i]), captionPlaces_[i].Width());
  }
  dc.SelectStockObject(DEFAULT_GUI_FONT);
}

void PageSelector::loadPictures() {
  constexpr UINT kPictures[] = {PIC_QUALITY_TAB, PIC_PAPER_TAB, PIC_LAYOUT_TAB};
  for (int i = 0; i < kTabs; ++i) {
    pictures_[i].SetMapSystemColors(TRUE);
    pictures_[i].LoadTransparent(kPictures[i], kTransparent, &place_);
  }
}

// ---- choosing -----------------------------------------------------------------------------------------------

void PageSelector::Select(Tab tab) {
  selection_ = tab;
  // The enum here counts tabs, the one of the sheet counts pages: quality and paper have more than
  // one each.
  sheet_->ShowPage(tab == kQuality ? sheet_->getQualityPage()
                   : tab == kPaper ? PrinterPropSheet::kPaper
                                   : PrinterPropSheet::kLayout);
  redraw();
}

void PageSelector::update() {
  switch (sheet_->GetActiveIndex()) {
    case PrinterPropSheet::kPaper:
    case PrinterPropSheet::kAlternatePaper:
      return Select(kPaper);
    case PrinterPropSheet::kLayout:
      return Select(kLayout);
    default:
      return Select(kQuality);
  }
}

void PageSelector::turn(int tabs) {
  const bool wasHere = hasFocus();
  // One on from kLayout: 1 + (2 + 1 + 3) % 3 = 1, kQuality. One back from kQuality: 1 + (0 - 1 +
  // 3) % 3 = 3, kLayout. Without adding kTabs, the step back would leave a negative remainder.
  Select(static_cast<Tab>(kQuality + (selection_ - kQuality + tabs + kTabs) % kTabs));
  if (wasHere) SetFocus();  // the page has taken it
}

/// Where they are in the pictures.
PageSelector::Tab PageSelector::tabAt(CPoint point) const {
  // With a height of 300 the tabs end at 108, 175 and 235. A shared edge belongs to the lower tab,
  // as PtInRect leaves out the bottom.
  const int right = place_.Width() - 4, third = place_.Height() / kTabs;
  const CRect tabs[] = {{20, 45, right, third + 8},
                        {20, third + 8, right, 2 * third - 25},
                        {20, 2 * third - 25, right, 3 * third - 65}};
  for (int i = 0; i < kTabs; ++i)
    if (tabs[i].PtInRect(point) && selection_ != i + 1) return static_cast<Tab>(i + 1);
  return kNone;
}

void PageSelector::OnLButtonDown(UINT, CPoint point) {
  SetFocus();
  if (Tab tab = tabAt(point)) Select(tab);
  // The tab just chosen no longer counts as a target, so this ends the capture and the highlight.
  hover(point);
}

void PageSelector::OnMouseMove(UINT, CPoint point) {
  hover(point);
}

/// The mouse is captured meanwhile, or its leaving would go unnoticed.
void PageSelector::hover(CPoint point) {
  const Tab tab = tabAt(point);
  tab ? capture() : letGo();
  ::SetCursor(tab ? handCursor() : ::LoadCursorA(nullptr, IDC_ARROW));
  // Repaints only when the mouse passes to another tab, not at each move.
  if (std::exchange(hovered_, tab) != tab) redraw();
}

BOOL PageSelector::PreTranslateMessage(MSG* message) {
  if (message->message != WM_KEYDOWN) return CGUIButton::PreTranslateMessage(message);
  switch (message->wParam) {
    case VK_UP:
    case VK_DOWN: {
      const int next = selection_ + (message->wParam == VK_UP ? -1 : 1);
      // Stops at the ends, unlike turn, and still swallows the key.
      if (next < kQuality || next > kLayout) return TRUE;
      Select(static_cast<Tab>(next));
      SetFocus();  // the page has taken it
      return TRUE;
    }
    case VK_RETURN:
    case VK_SPACE:
      return TRUE;
    default:
      return CGUIButton::PreTranslateMessage(message);
  }
}

// ---- drawing ------------------------------------------------------------------------------------------------

void PageSelector::Paint(CDC* dc) {
  // selection_ counts from 1, so it must not be kNone here.
  pictures_[selection_ - 1].TransBlt(dc, place_.left, place_.top, 0, 0);
  const int mode = dc->SetBkMode(TRANSPARENT);
  dc->SelectObject(font_.GetFont());
  for (int i = 0; i < kTabs; ++i) {
    dc->SetTextColor(hovered_ == i + 1 ? RGB(0, 0, 255) : GetSysColor(COLOR_BTNTEXT));
    dc->TextOut(captionPlaces_[i].left, captionPlaces_[i].top, captions_[i]);
  }
  if (hasFocus()) {
    const CSize text = dc->GetTextExtent(captions_[selection_ - 1]);
    CRect around(captionPlaces_[selection_ - 1].TopLeft(), text);
    around.InflateRect(2, 1);
    dc->DrawFocusRect(around);
  }
  dc->SelectStockObject(DEFAULT_GUI_FONT);
  dc->SetBkMode(mode);
}

}  // namespace kiv
