#pragma once
#include <vector>

#include "ui/ports/AddressListDlg.h"
#include "ui/ports/DialogWork.h"
#include "ui/ports/UtilRuZi.h"

namespace kiv {

/// Looks for more print servers, and lets people take some off the list. The caller removes these when the dialog has
/// ended with IDOK.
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
  void OnBnClickedButtonImport();
  void OnBnClickedButtonExport();
  void OnBnClickedButtonRemove();
  void OnBnClickedButtonSelectAll();
  void OnBnClickedButtonHelp() { UtilRuZi::LaunchHelpWebPage(*this, "#device_hlp"); }
  void OnItemInserted(NMHDR* report, LRESULT*);

  /// Has a worker read or write the file, and says so in the list. The work answers a string for the person, or 0;
  /// behind it comes the message.
  void startFileWork(const CString& status, std::function<WPARAM()> work, UINT message);
  /// False when there was no work.
  bool endFileWork();
  LRESULT OnImported(WPARAM failure, LPARAM);
  LRESULT OnExported(WPARAM failure, LPARAM);

  void enableButtons() override;
  /// After a search or an import, here and in the dialog behind.
  void listAllAgain();

  CButton export_, remove_, selectAll_, ok_;
  std::vector<std::string> removed_;
  std::optional<DialogWork> fileWork_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
