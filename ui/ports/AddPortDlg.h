#pragma once
#include <afxwin.h>

#include <string>

namespace kiv {

/// Asks for a port's name and its print server, and has the print monitor select the server's device. The caller adds the
/// port itself when the dialog has ended with IDOK and code 0, and then calls SetTEOJ.
class AddPortDlg : public CDialog {
public:
  static constexpr UINT kTemplate = 1103;
  static constexpr UINT kTemplateOf9x = 1104;

  AddPortDlg(UINT templateId, CWnd* parent) : CDialog(templateId, parent) {}

  std::string GetIPAddHostname() const { return address_; }
  std::string GetPortname() const { return portName_; }
  /// The last result of the checks behind OK.
  int getErrorCode() const { return errorCode_; }
  /// Writes down whether the new port keeps its jobs until they are printed, and for how long. Answers a code.
  int SetTEOJ();

private:
  std::string address_, portName_;
  int errorCode_ = ERROR_SUCCESS;
};

}  // namespace kiv
