#include "ui/ports/EditDeviceList.h"

#include "framework/log/Logger.h"
#include "ui/ports/Messages.h"
#include "ui/ports/WaitDlg.h"

namespace kiv {

IMPLEMENT_DYNAMIC(EditDeviceList, AddressListDlg)

BEGIN_MESSAGE_MAP(EditDeviceList, AddressListDlg)
  ON_BN_CLICKED(IDC_DISCOVER, &EditDeviceList::OnBnClickedButtonDiscover)
  ON_BN_CLICKED(IDC_REMOVE, &EditDeviceList::OnBnClickedButtonRemove)
  ON_BN_CLICKED(IDC_SELECT_ALL, &EditDeviceList::OnBnClickedButtonSelectAll)
  ON_BN_CLICKED(IDC_HELP_PAGE, &EditDeviceList::OnBnClickedButtonHelp)
  ON_NOTIFY(NM_CLICK, IDC_DEVICES, &EditDeviceList::OnListClicked)
  ON_NOTIFY(LVN_KEYDOWN, IDC_DEVICES, &EditDeviceList::OnListKeyDown)
  ON_NOTIFY(LVN_INSERTITEM, IDC_DEVICES, &EditDeviceList::OnItemInserted)
  ON_MESSAGE(kListKeyPressed, &EditDeviceList::EnableControlsAfterItemSelectedInListCtrl)
END_MESSAGE_MAP()

void EditDeviceList::DoDataExchange(CDataExchange* exchange) {
  AddressListDlg::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_REMOVE, remove_);
  DDX_Control(exchange, IDC_SELECT_ALL, selectAll_);
  DDX_Control(exchange, IDOK, ok_);
}

BOOL EditDeviceList::OnInitDialog() {
  TraceScope trace(category::kPortMonitorUI, "EditDeviceList::OnInitDialog");
  AddressListDlg::OnInitDialog();
  SetWindowText(getText(IDS_EDIT_LIST));
  UtilRuZi::offerHelp(*GetDlgItem(IDC_HELP_PAGE));
  GetDlgItem(IDC_IMPORT)->EnableWindow(FALSE);
  GetDlgItem(IDC_DISCOVER)->SetFocus();
  return FALSE;
}

void EditDeviceList::OnBnClickedButtonDiscover() {
  TraceScope trace(category::kPortMonitorUI, "EditDeviceList::OnBnClickedButtonDiscover");
  DiscoverDevices question(this);
  if (question.DoModal() != IDOK) return;
  WaitDlg(this, question.GetDiscoverItems()).DoModal();
  listAllAgain();
}

void EditDeviceList::listAllAgain() {
  listAgain();
  enableButtons();
  GetParent()->PostMessage(kClearAddresses);
  GetParent()->PostMessage(kRefreshAddresses);
}

void EditDeviceList::OnBnClickedButtonSelectAll() {
  devices_.SetFocus();
  devices_.SetItemState(-1, LVIS_SELECTED, LVIS_SELECTED);
  enableButtons();
}

void EditDeviceList::OnBnClickedButtonRemove() {
  TraceScope trace(category::kPortMonitorUI, "EditDeviceList::OnBnClickedButtonRemove");
  for (int row; (row = devices_.GetNextItem(-1, LVNI_SELECTED)) != -1;) {
    removed_.push_back(devices_.GetItemText(row, 0).GetString());
    devices_.DeleteItem(row);
  }
  if (devices_.GetItemCount() > 0)
    devices_.SetFocus();
  else
    ok_.SetFocus();
  enableButtons();
}

/// What is listed again, by a search or an import, stays.
void EditDeviceList::OnItemInserted(NMHDR* report, LRESULT*) {
  CString address = devices_.GetItemText(reinterpret_cast<NMLISTVIEW*>(report)->iItem, 0);
  std::erase_if(removed_,
                [&](const std::string& removed) { return !address.CompareNoCase(removed.c_str()); });
  devices_.SetItemState(0, LVIS_FOCUSED, LVIS_FOCUSED);
  enableButtons();
}

/// The list has moved its selection by now.
LRESULT EditDeviceList::EnableControlsAfterItemSelectedInListCtrl(WPARAM, LPARAM) {
  enableButtons();
  return 0;
}

void EditDeviceList::enableButtons() {
  remove_.EnableWindow(devices_.GetSelectedCount() > 0);
  selectAll_.EnableWindow(devices_.GetItemCount() > 0);
}

}  // namespace kiv
