#pragma once
#include <vector>

#include "ui/ports/AddressListDlg.h"
#include "ui/ports/UtilRuZi.h"

namespace kiv {

/// Looks for more print servers, and lets people take some off the list. The caller removes these when the dialog has ended
/// with IDOK.
class EditDeviceList : public AddressListDlg {
  DECLARE_DYNAMIC(EditDeviceList)
public:
  static constexpr UINT kTemplate = 1130;

  explicit EditDeviceList(CWnd* parent) : AddressListDlg(kTemplate, parent) {}

  const std::vector<std::string>& GetDeviceListToRemove() const { return removed_; }

private:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnBnClickedButtonDiscover();
  void OnBnClickedButtonRemove();
  void OnBnClickedButtonSelectAll();
  void OnBnClickedButtonHelp() { UtilRuZi::LaunchHelpWebPage(*this, "#device_hlp"); }
  void OnListClicked(NMHDR*, LRESULT*) { enableButtons(); }
  void OnListKeyDown(NMHDR*, LRESULT*) { PostMessage(kListKeyPressed); }
  void OnItemInserted(NMHDR* report, LRESULT*);
  LRESULT EnableControlsAfterItemSelectedInListCtrl(WPARAM, LPARAM);

  void enableButtons();
  /// After a search or an import, here and in the dialog behind.
  void listAllAgain();

  CButton remove_, selectAll_, ok_;
  std::vector<std::string> removed_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
