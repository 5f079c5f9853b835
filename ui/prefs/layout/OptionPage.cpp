/*
 * Gives the option pages their common painting, labels, Alt letters and help. OnEraseBkgnd renews
 * all that is visible: first the derived page's draw, then the frame, then showSettings. A change
 * therefore needs only a write to the settings and Invalidate. SetSettings has to come first,
 * since the handlers use settings_ without a test.
 */
#include "ui/prefs/layout/OptionPage.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/window/ControlText.h"
#include "ui/prefs/window/drawPicture.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/dialogs/realizePalette.h"

namespace kiv {

IMPLEMENT_DYNAMIC(OptionPage, CPropertyPage)

BEGIN_MESSAGE_MAP(OptionPage, CPropertyPage)
  ON_WM_ERASEBKGND()
  ON_WM_SYSCOLORCHANGE()
END_MESSAGE_MAP()

BOOL OptionPage::OnInitDialog() {
  palette_.CreatePalette256(PIC_PALETTE);
  return CPropertyPage::OnInitDialog();
}

// ---- keys and help ----------------------------------------------------------------------------------------------

void OptionPage::takeLetter(UINT text, int control) {
  // A letter taken twice belongs to the control that took it last.
  letters_[letterOf(getText(text))] = control;
}

int OptionPage::OnMnemonic(char key) {
  const auto letter = letters_.find(key);
  if (letter == letters_.end()) return 0;
  CWnd& control = *GetDlgItem(letter->second);
  control.SetFocus();
  control.SendMessage(BM_CLICK);  // a list has enough of the focus
  return 1;
}

BOOL OptionPage::PreTranslateMessage(MSG* message) {
  // The bound leaves out Alt itself, Tab, Enter and Escape, whose key codes lie below that of the
  // space bar. For a letter the key code is the upper-case character, so Alt+B looks up 'B'.
  const bool isLetter = message->message == WM_SYSKEYDOWN && message->wParam > VK_SPACE;
  if (isLetter && OnMnemonic(static_cast<char>(message->wParam))) return TRUE;
  return CPropertyPage::PreTranslateMessage(message);
}

BOOL OptionPage::OnHelpInfo(HELPINFO* request) {
  return showHelpOf(*request, help_, *settings_) || Default();
}
void OptionPage::OnContextMenu(CWnd* control, CPoint) {
  showHelpMenu(*control, help_, *settings_);
}

// ---- painting ---------------------------------------------------------------------------------------------------

void OptionPage::setText(int control, UINT textId) {
  renewText(*this, {control, textId}, font_);
}

void OptionPage::redraw() {
  settings_->window->redrawSummary();
  Invalidate();
}

BOOL OptionPage::OnEraseBkgnd(CDC* dc) {
  {
    PageBackground ground(*this, dc, palette_);
    draw(ground);
    drawFrame(ground);
  }
  showSettings();  // on that ground: some controls paint themselves at once
  return FALSE;
}

void OptionPage::drawPicture(PageBackground& ground, int control, UINT id) {
  kiv::drawPicture(ground, *this, control, id);
}

void OptionPage::drawFrame(PageBackground& ground) {
  constexpr int kLine = 50;
  const COLORREF shadow = GetSysColor(COLOR_BTNSHADOW), light = GetSysColor(COLOR_BTNHIGHLIGHT);
  const CRect frame = placeInParent(*GetDlgItem(IDC_FRAME));
  auto across = [&](int left, int right, int y, COLORREF colour) {
    ground.FillSolidRect(left, y, right - left, 1, colour);
  };
  auto down = [&](int x, int top, int bottom, COLORREF colour) {
    ground.FillSolidRect(x, top, 1, bottom - top, colour);
  };
  across(frame.left, frame.right, frame.top, shadow);
  down(frame.right, frame.top, frame.bottom, light);
  // The extra pixel fills the lower right corner, where the right side stops one short.
  across(frame.left, frame.right + 1, frame.bottom, light);
  // The left side stays open between the two lines. With a frame from 10 to 200, top_ 60 and
  // bottom_ 90, rows 10 to 60 and 90 to 200 are drawn and 61 to 89 left free.
  down(frame.left, frame.top, top_ + 1, shadow);
  down(frame.left, bottom_, frame.bottom + 1, shadow);
  // Both lines are kLine pixels long and end on the frame's left edge: with that at 100 they cover
  // 51 to 100.
  across(frame.left - kLine + 1, frame.left + 1, top_, shadow);
  across(frame.left - kLine + 1, frame.left + 1, bottom_, light);
}

void OptionPage::OnSysColorChange() {
  realizePalette(*this, palette_);
}

}  // namespace kiv
