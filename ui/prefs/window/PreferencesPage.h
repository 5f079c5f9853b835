#pragma once
#include <afxdlgs.h>

#include "ui/prefs/model/PrinterSettings.h"

namespace kiv {

/// The kind of port over which nobody can be reached who would help with the printer.
constexpr DWORD kPortWithoutMenus = 12;

/// A page of the main window. It shows the settings as they are, also after others have changed them, and writes each change
/// into them at once.
class PreferencesPage : public CPropertyPage {
  DECLARE_DYNAMIC(PreferencesPage)
public:
  /// The item under which its use is counted.
  PreferencesPage(UINT templateId, WORD usageItem) : CPropertyPage(templateId), usageItem_(usageItem) {}

  /// Before the page has a window.
  virtual void SetSettings(PrinterSettings* settings) { settings_ = settings; }
  /// Runs whenever the page comes to the front, too.
  virtual void UpdateFromSettings() {}
  /// Does what the letter stands for, in capitals; 0 when none of the page's labels has it.
  virtual int OnMnemonic(char) { return 0; }

  /// From now on.
  void countUse() { isCounted_ = true; }

  BOOL OnSetActive() override;
  /// Letters work with Alt and without.
  BOOL PreTranslateMessage(MSG* message) override;

protected:
  /// Sends a message to a control of the page.
  LRESULT send(int control, UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
    return ::SendDlgItemMessageA(m_hWnd, control, message, wParam, lParam);
  }

  PrinterSettings* settings_ = nullptr;

private:
  const WORD usageItem_;
  bool isCounted_ = false;
};

/// Key codes of letters and digits are their characters; smaller ones are keys of every dialog, such as Tab.
inline bool isCharacterKey(const MSG& message) {
  return (message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN) && message.wParam > VK_SPACE;
}

}  // namespace kiv
