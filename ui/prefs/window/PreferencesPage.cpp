#include "ui/prefs/window/PreferencesPage.h"

#include "ui/prefs/Preferences.h"

namespace kiv {

IMPLEMENT_DYNAMIC(PreferencesPage, CPropertyPage)

BOOL PreferencesPage::OnSetActive() {
  if (isCounted_) preferences().usage.WriteData(usageItem_, settings_->serialNumber);
  UpdateFromSettings();
  return TRUE;
}

BOOL PreferencesPage::PreTranslateMessage(MSG* message) {
  if (isCharacterKey(*message) && OnMnemonic(static_cast<char>(message->wParam))) return TRUE;
  return CPropertyPage::PreTranslateMessage(message);
}

}  // namespace kiv
