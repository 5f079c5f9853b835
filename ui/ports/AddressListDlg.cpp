#include "ui/ports/AddressListDlg.h"

#include "ui/ports/Messages.h"
#include "ui/ports/UtilRuZi.h"

namespace kiv {

IMPLEMENT_DYNAMIC(AddressListDlg, CDialog)

BEGIN_MESSAGE_MAP(AddressListDlg, CDialog)
  ON_NOTIFY(NM_CLICK, IDC_DEVICES, &AddressListDlg::OnListClicked)
  ON_NOTIFY(LVN_KEYDOWN, IDC_DEVICES, &AddressListDlg::OnListKeyDown)
  ON_MESSAGE(kListKeyPressed, &AddressListDlg::EnableControlsAfterItemSelectedInListCtrl)
  ON_MESSAGE(kAddressFound, &AddressListDlg::PopulatePrinterList)
  ON_MESSAGE(kRefreshAddresses, &AddressListDlg::RefreshPrinterList)
END_MESSAGE_MAP()

void AddressListDlg::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_DEVICES, devices_);
}

BOOL AddressListDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  devices_.SetExtendedStyle(LVS_EX_FULLROWSELECT);
  devices_.InsertColumn(0, getText(IDS_ADDRESS));
  fitColumn();
  RefreshPrinterList();
  return TRUE;
}

LRESULT AddressListDlg::RefreshPrinterList(WPARAM, LPARAM) {
  return UtilRuZi::listPrinters(*this);
}

void AddressListDlg::listAgain() {
  devices_.DeleteAllItems();
  RefreshPrinterList();
}

LRESULT AddressListDlg::PopulatePrinterList(WPARAM number, LPARAM) {
  auto address = UtilRuZi::takeAddress(number);
  if (!address) return 0;
  LVFINDINFOA wanted{};
  wanted.flags = LVFI_STRING;
  wanted.psz = address->c_str();
  if (devices_.FindItem(&wanted) == -1) devices_.InsertItem(devices_.GetItemCount(), address->c_str());
  fitColumn();
  return 0;
}

/// The list moves its selection behind this report.
void AddressListDlg::OnListKeyDown(NMHDR*, LRESULT*) {
  PostMessage(kListKeyPressed);
}
LRESULT AddressListDlg::EnableControlsAfterItemSelectedInListCtrl(WPARAM, LPARAM) {
  enableButtons();
  return 0;
}

std::string AddressListDlg::getSelectedAddress() const {
  int row = devices_.GetNextItem(-1, LVNI_SELECTED);
  return row == -1 ? "" : devices_.GetItemText(row, 0).GetString();
}

}  // namespace kiv
