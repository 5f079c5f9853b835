#pragma once
#include <afxdlgs.h>

#include <string>
#include <vector>

namespace kiv {

/// Asks which port of a print server is meant, when it has several.
class SelectPortPage : public CPropertyPage {
  DECLARE_DYNAMIC(SelectPortPage)
public:
  static constexpr UINT kTemplate = 1041;
  static constexpr int kMostPorts = 20;

  SelectPortPage() : CPropertyPage(kTemplate) {}

  /// How many parallel, serial and USB ports there are: at most kMostPorts together.
  void Initialize(const BYTE (&counts)[3]);
  /// As the print monitor calls it: "Lpt1".
  std::string getPortType() const { return chosen_; }

private:
  struct Port {
    std::string type;
    CString label;
  };

  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnCbnSelchangePortTypeControl();
  void OnCbnSelendokPorttype();
  void enableOk(bool enable);

  std::vector<Port> ports_;
  CComboBox list_;
  std::string chosen_;

  DECLARE_MESSAGE_MAP()
};

class AddPortSheet : public CPropertySheet {
  DECLARE_DYNAMIC(AddPortSheet)
public:
  using CPropertySheet::CPropertySheet;
};

}  // namespace kiv
