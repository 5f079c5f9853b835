#pragma once
#include <afxwin.h>

#include <string>

namespace kiv {

/// Shows a port and its print server, and changes whether it keeps its jobs until they are printed.
class ConfigurePortDlg : public CDialog {
public:
  static constexpr UINT kTemplate = 1105;
  static constexpr UINT kTemplateOf9x = 1106;

  ConfigurePortDlg(UINT templateId, std::string portName, CWnd* parent)
      : CDialog(templateId, parent), portName_(std::move(portName)) {}

private:
  const std::string portName_;
};

}  // namespace kiv
