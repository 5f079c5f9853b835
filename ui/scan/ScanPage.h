#pragma once
#include <afxcmn.h>

#include <initializer_list>

#include "ui/scan/CScanTestApp.h"
#include "ui/scan/RunScanCore.h"
#include "ui/scan/resource.h"

namespace kiv {

/// What all pages of the main window have in common. Their controls are few enough to be known by their numbers.
class ScanPage : public CDialog {
protected:
  /// Enter. Only an OK button of that number would end a page, and none has one.
  void OnOK() override {}
  /// The main window knows the keys of all pages.
  BOOL PreTranslateMessage(MSG* message) override {
    return GetTopLevelParent()->PreTranslateMessage(message);
  }
  void ExitNow() { theApp().ExitNow(); }

  /// Fills a box and chooses one of its texts.
  void offer(int id, std::initializer_list<LPCSTR> texts, int chosen = 0);
  /// -1 for none.
  int getChoice(int id) const;
  /// No more than its first characters.
  CString getText(int id, int atMost = MAX_PATH) const;
  /// As one change that can be undone.
  void replaceText(int id, LPCSTR text);
  /// At once, while the program works on.
  void showText(int id, LPCSTR text);
  bool isChecked(int id) const { return IsDlgButtonChecked(id) == BST_CHECKED; }
  void check(int id, bool isOn) { CheckDlgButton(id, isOn ? BST_CHECKED : BST_UNCHECKED); }
};

/// The button that has started something is off meanwhile, and the pointer is an hourglass. Afterwards the button has
/// the focus again.
class BusyButton {
public:
  explicit BusyButton(CWnd* button) : button_(*button) { button_.EnableWindow(FALSE); }
  ~BusyButton() {
    forgetInput();
    button_.EnableWindow();
    button_.SetFocus();
  }
  BusyButton(const BusyButton&) = delete;

private:
  CWnd& button_;
  const CWaitCursor wait_;
};

}  // namespace kiv
