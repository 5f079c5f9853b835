#pragma once
#include <afxcmn.h>

#include <vector>

#include "ui/network/GuiInterface.h"
#include "ui/network/resource.h"

namespace kiv {

/// What the printers' window asks for. It changes its caller's value only when people have said OK to a good one.
class Question : public CDialog {
public:
  bool ask() { return DoModal() == IDOK; }

protected:
  using CDialog::CDialog;
  /// Says why it does not go on.
  void refuse(UINT text);
};

class AddressDlg : public Question {
public:
  AddressDlg(const CString& printer, char (&address)[16], CWnd* parent)
      : Question(IDD_ADDRESS, parent), printer_(printer), address_(address) {}

private:
  BOOL OnInitDialog() override;
  void OnOK() override;

  const CString printer_;
  char (&address_)[16];
  CIPAddressCtrl field_;
};

/// The networks beside its own in which the system searches.
class NetworksDlg : public Question {
public:
  NetworksDlg(std::vector<GuiSubnet>& networks, CWnd* parent)
      : Question(IDD_NETWORKS, parent), networks_(networks) {}

private:
  BOOL OnInitDialog() override;
  void OnOK() override;

  std::vector<GuiSubnet>& networks_;
};

}  // namespace kiv
