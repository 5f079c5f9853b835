#pragma once
#include "ui/install/CInstallDialog.h"

namespace kiv {

/// Which programs are installed. The choice is kept for the next time; how it ends tells of the first two. The second
/// one needs the first.
class CCustomInstallDlg : public CInstallDialog {
public:
  explicit CCustomInstallDlg(dialog::Callback* callback) : CInstallDialog(IDD_CUSTOM, callback) {}

private:
  static constexpr int kItems = 8;

  void prepare() override;
  void checkItems(DWORD stored, bool isFirstFree);
  void hideItems();
  void OnContinue() override;
  void OnFirstItem();

  CString key() const;
  /// 0 when there is none.
  DWORD read() const;
  void store(DWORD choice) const;

  bool isFirstChecked_ = false;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
