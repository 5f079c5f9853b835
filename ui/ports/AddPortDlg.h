#pragma once
#include <optional>

#include "ui/ports/AddressListDlg.h"
#include "ui/ports/DialogWork.h"
#include "ui/ports/KeepJobs.h"
#include "ui/ports/UtilRuZi.h"

namespace kiv {

/// Asks for a port's name and its print server, and has the print monitor select the server's device. The caller adds
/// the port itself when the dialog has ended with IDOK and code 0, and then calls SetTEOJ.
class AddPortDlg : public AddressListDlg {
  DECLARE_DYNAMIC(AddPortDlg)
public:
  static constexpr UINT kTemplate = 1103;
  static constexpr UINT kTemplateOf9x = 1104;

  AddPortDlg(UINT templateId, CWnd* parent) : AddressListDlg(templateId, parent) {}

  std::string GetIPAddHostname() const { return address_.GetString(); }
  std::string GetPortname() const { return portName_.GetString(); }
  /// The last result of the checks behind OK.
  int getErrorCode() const { return errorCode_; }
  /// Writes down whether the new port keeps its jobs until they are printed, and for how long. Answers a code.
  int SetTEOJ();

private:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  /// Takes the texts; in place of the address field's that of the selected device when one is to be chosen.
  void UpdateData();

  void OnBnClickedRadioSingleIPHostName();
  void OnBnClickedRadioDeviceList();
  void OnBnClickedCheckEnableteoj() { keepJobs_.toggle(); }
  void OnBnClickedCheckTimeout() { keepJobs_.toggleTimeout(); }
  void OnBnClickedOk();
  /// Removes from the system what the person has taken off the list.
  void OnBnClickedButtonEditlist();
  LRESULT OnPrintersDeleted(WPARAM, LPARAM);
  void OnBnClickedButtonHelp() { UtilRuZi::LaunchHelpWebPage(*this, "#addport_hlp"); }
  void OnLvnInsertitemListDevicelist(NMHDR*, LRESULT*) { enableList(); }
  LRESULT DeleteAllItemsInPrinterList(WPARAM, LPARAM);

  bool isFromList() const { return fromList_.GetCheck() == BST_CHECKED; }
  void enableButtons() override;
  void enableList();

  // Behind OK. Each of these tells the person what is wrong, and where.

  bool isInputValid();
  /// Has the monitor select the device. Answers a code, or nothing when the person has turned back.
  std::optional<int> selectDevice();
  std::optional<int> selectPort(const std::string& server);
  int reportNotFound(int code);
  void askForAddress();

  CEdit portNameField_, addressField_;
  CButton oneAddress_, fromList_, editList_, ok_;
  KeepJobs keepJobs_;
  std::vector<UtilRuZi::BoundPrinter> notRemoved_;  // the deletion's, as long as it runs
  std::optional<DialogWork> deletion_;
  CString portName_, address_;
  int errorCode_ = ERROR_SUCCESS;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
