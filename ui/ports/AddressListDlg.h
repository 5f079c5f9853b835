#pragma once
#include <afxcmn.h>
#include <afxwin.h>

#include <string>

namespace kiv {

/// A dialog with a list of the print servers that the system knows, each address once.
class AddressListDlg : public CDialog {
  DECLARE_DYNAMIC(AddressListDlg)
public:
  using CDialog::CDialog;

protected:
  /// Looks at all of them anew.
  void listAgain();
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  /// Adds the servers that the list has not; they come as messages, behind this call.
  LRESULT RefreshPrinterList(WPARAM = 0, LPARAM = 0);
  /// Empty when no row is selected.
  std::string getSelectedAddress() const;
  /// After each choice in the list.
  virtual void enableButtons() = 0;

  CListCtrl devices_;

  DECLARE_MESSAGE_MAP()

private:
  LRESULT PopulatePrinterList(WPARAM number, LPARAM);
  void OnListClicked(NMHDR*, LRESULT*) { enableButtons(); }
  void OnListKeyDown(NMHDR*, LRESULT*);
  LRESULT EnableControlsAfterItemSelectedInListCtrl(WPARAM, LPARAM);
  void fitColumn() { devices_.SetColumnWidth(0, LVSCW_AUTOSIZE_USEHEADER); }
};

}  // namespace kiv
