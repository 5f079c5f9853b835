#pragma once
#include "ui/status/dialogs/SessionDialog.h"

namespace kiv {

/// Says where to get ink and paper: from the maker's shop, from others, by telephone. A product may lack each of them.
class CSuppliesContactDlg : public WhiteWindow<SessionDialog> {
public:
  explicit CSuppliesContactDlg(CTSATabDlg& centre);

  /// Escape does nothing.
  BOOL PreTranslateMessage(MSG* message) override;

private:
  BOOL OnInitDialog() override;
  void hide(std::initializer_list<int> controls);

  void OnClosed() { OnCancel(); }
  void OnHelp();
  BOOL OnHelpInfo(HELPINFO*) { return OnHelp(), TRUE; }
  void OnShop();
  void OnResellers();
  void OnPhoneNumbers();
  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
