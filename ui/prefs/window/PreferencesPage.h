#pragma once
#include <afxdlgs.h>

#include "ui/prefs/model/PrinterSettings.h"
#include "ui/util/controls/CGUIFont.h"

namespace kiv {

/// The kind of port over which nobody can be reached who would help with the printer.
constexpr DWORD kPortWithoutMenus = 12;

/// A page of the main window. It shows the settings as they are, also after others have changed them, and writes each
/// change into them at once.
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
  virtual int OnMnemonic(char key);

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

  void setCheck(int control, bool isChecked) { send(control, BM_SETCHECK, isChecked); }
  void enable(std::initializer_list<int> controls, bool areEnabled);
  void show(std::initializer_list<int> controls, bool areVisible);

  /// Its letter presses the control.
  void setLabel(int control, UINT text);
  /// The same for one that has its text from the template.
  void takeLetter(int control);
  void focusQuietly(int control);
  /// What a letter does.
  virtual void press(int control);

  /// After a handler: this page and the summary show what the settings are now.
  void redraw();

  PrinterSettings* settings_ = nullptr;
  CGUIFont font_;

private:
  struct Letter {
    char key;
    int control;
  };
  std::vector<Letter> letters_;
  const WORD usageItem_;
  bool isCounted_ = false;
};

/// Key codes of letters and digits are their characters; all others are keys of every dialog, such as Tab. With Control
/// they belong to the field: copy, select all.
inline bool isCharacterKey(const MSG& message) {
  const WPARAM key = message.wParam;
  const bool isPlain = message.message == WM_KEYDOWN && GetKeyState(VK_CONTROL) >= 0;
  return (isPlain || message.message == WM_SYSKEYDOWN) &&
         ((key >= '0' && key <= '9') || (key >= 'A' && key <= 'Z'));
}

}  // namespace kiv
