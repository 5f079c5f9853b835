#pragma once
#include <optional>
#include <string>

#include "ui/ports/DialogWork.h"
#include "ui/ports/KeepJobs.h"

namespace kiv {

/// Shows a port and its print server, and changes whether it keeps its jobs until they are printed.
class ConfigurePortDlg : public CDialog {
  DECLARE_DYNAMIC(ConfigurePortDlg)
public:
  static constexpr UINT kTemplate = 1105;
  static constexpr UINT kTemplateOf9x = 1106;

  ConfigurePortDlg(UINT templateId, std::string portName, CWnd* parent)
      : CDialog(templateId, parent), portName_(std::move(portName)) {}

private:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnPaint();
  void OnBnClickedPrintServerProperties();
  void OnBnClickedRefresh();
  void OnBnClickedCheckEnableteoj() { keepJobs_.toggle(); }
  void OnBnClickedCheckTimeout() { keepJobs_.toggleTimeout(); }
  LRESULT DisplayPrinterProperties(WPARAM = 0, LPARAM = 0);
  LRESULT RetrieveCommStatus(WPARAM = 0, LPARAM = 0);
  LRESULT UpdateStatus(WPARAM text, LPARAM);

  void addRow(UINT label, const CString& value);
  /// A property of the printer.
  CString getValue(const char* descriptor) const;
  CString getHardwareAddress() const;
  void fitColumns();

  const std::string portName_;
  DWORD printer_ = 0;  // unknown until the properties have been shown
  CListCtrl properties_;
  CButton serverPage_, refresh_;
  KeepJobs keepJobs_;
  bool isPainted_ = false;
  std::optional<DialogWork> status_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
