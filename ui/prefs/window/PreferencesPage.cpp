#include "ui/prefs/window/PreferencesPage.h"

#include <algorithm>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/window/ControlText.h"
#include "ui/prefs/window/focusQuietly.h"

namespace kiv {

IMPLEMENT_DYNAMIC(PreferencesPage, CPropertyPage)

BOOL PreferencesPage::OnSetActive() {
  if (isCounted_) preferences().usage.WriteData(usageItem_, settings_->serialNumber);
  UpdateFromSettings();
  return TRUE;
}

// ---- controls ---------------------------------------------------------------------------------------------------

void PreferencesPage::enable(std::initializer_list<int> controls, bool areEnabled) {
  for (int control : controls) GetDlgItem(control)->EnableWindow(areEnabled);
}

void PreferencesPage::show(std::initializer_list<int> controls, bool areVisible) {
  for (int id : controls)
    if (CWnd* control = GetDlgItem(id); !(control->GetStyle() & WS_VISIBLE) == areVisible)
      control->ShowWindow(areVisible ? SW_SHOWNA : SW_HIDE);
}

void PreferencesPage::focusQuietly(int control) {
  kiv::focusQuietly(*GetDlgItem(control));
}

void PreferencesPage::redraw() {
  settings_->window->redrawSummary();
  Invalidate();
}

// ---- letters ----------------------------------------------------------------------------------------------------

void PreferencesPage::setLabel(int control, UINT textId) {
  if (renewText(*this, {control, textId}, font_)) takeLetter(control);
}

void PreferencesPage::takeLetter(int control) {
  std::erase_if(letters_, [control](const Letter& letter) { return letter.control == control; });
  CString label;
  GetDlgItemText(control, label);
  if (const char letter = letterOf(label)) letters_.push_back({letter, control});
}

int PreferencesPage::OnMnemonic(char key) {
  for (const Letter& letter : letters_) {
    const DWORD style = GetDlgItem(letter.control)->GetStyle();
    if (letter.key != key || !(style & WS_VISIBLE)) continue;
    if (!(style & WS_DISABLED)) press(letter.control);
    return 1;
  }
  return 0;
}

void PreferencesPage::press(int control) {
  focusQuietly(control);
  send(control, BM_CLICK);
}

BOOL PreferencesPage::PreTranslateMessage(MSG* message) {
  if (isCharacterKey(*message) && OnMnemonic(static_cast<char>(message->wParam))) return TRUE;
  return CPropertyPage::PreTranslateMessage(message);
}

}  // namespace kiv
