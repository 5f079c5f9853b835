#include "ui/ports/DiscoverDevices.h"

#include "framework/log/Logger.h"
#include "ui/ports/Messages.h"
#include "ui/ports/UtilRuZi.h"

namespace kiv {
namespace {

std::string toText(DWORD address) {
  CString text;
  text.Format("%d.%d.%d.%d", FIRST_IPADDRESS(address), SECOND_IPADDRESS(address), THIRD_IPADDRESS(address),
              FOURTH_IPADDRESS(address));
  return text.GetString();
}

}  // namespace

IMPLEMENT_DYNAMIC(DiscoverDevices, CDialog)

BEGIN_MESSAGE_MAP(DiscoverDevices, CDialog)
  ON_BN_CLICKED(IDC_ONE_HOST, &DiscoverDevices::OnBnClickedRadioHostnameIp)
  ON_BN_CLICKED(IDC_WHOLE_SUBNET, &DiscoverDevices::OnBnClickedRadioSubnet)
  ON_BN_CLICKED(IDC_ADD, &DiscoverDevices::OnBnClickedButtonAdd)
  ON_BN_CLICKED(IDC_REMOVE, &DiscoverDevices::OnBnClickedButtonRemove)
  ON_BN_CLICKED(IDC_HELP_PAGE, &DiscoverDevices::OnBnClickedButtonHelp)
  ON_NOTIFY(NM_CLICK, IDC_TARGETS, &DiscoverDevices::OnListClicked)
  ON_NOTIFY(LVN_KEYDOWN, IDC_TARGETS, &DiscoverDevices::OnListKeyDown)
  ON_MESSAGE(kListKeyPressed, &DiscoverDevices::OnListKeyPressed)
END_MESSAGE_MAP()

void DiscoverDevices::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_ONE_HOST, oneHost_);
  DDX_Control(exchange, IDC_ADD, add_);
  DDX_Control(exchange, IDC_REMOVE, remove_);
  DDX_Control(exchange, IDOK, ok_);
  DDX_Control(exchange, IDC_HOST, hostField_);
  DDX_Control(exchange, IDC_SUBNET, subnetField_);
  DDX_Control(exchange, IDC_MASK, maskField_);
  DDX_Control(exchange, IDC_TARGETS, list_);
  DDX_Text(exchange, IDC_HOST, host_);
  DDV_MaxChars(exchange, host_, kMostCharacters);
  if (!exchange->m_bSaveAndValidate) return;
  DDX_IPAddress(exchange, IDC_SUBNET, subnet_);
  DDX_IPAddress(exchange, IDC_MASK, mask_);
}

BOOL DiscoverDevices::OnInitDialog() {
  TraceScope trace(category::kPortMonitorUI, "DiscoverDevices::OnInitDialog");
  CDialog::OnInitDialog();
  SetWindowText(getText(IDS_DISCOVER_DEVICES));
  list_.SetExtendedStyle(LVS_EX_FULLROWSELECT);
  list_.InsertColumn(0, getText(IDS_HOST));
  list_.InsertColumn(1, getText(IDS_MASK));
  fitColumns();
  subnetField_.SetFieldRange(0, 1, 255);  // the other fields take 0 to 255 as they are
  maskField_.SetAddress(mask_);
  UtilRuZi::offerHelp(*GetDlgItem(IDC_HELP_PAGE));
  oneHost_.SetCheck(BST_CHECKED);
  OnBnClickedRadioHostnameIp();
  return FALSE;
}

void DiscoverDevices::OnBnClickedRadioHostnameIp() {
  subnetField_.EnableWindow(FALSE);
  maskField_.EnableWindow(FALSE);
  hostField_.EnableWindow();
  hostField_.SetFocus();
}

void DiscoverDevices::OnBnClickedRadioSubnet() {
  hostField_.EnableWindow(FALSE);
  subnetField_.EnableWindow();
  maskField_.EnableWindow();
  subnetField_.SetFocus();
}

bool DiscoverDevices::isSubnetValid() const {
  return FIRST_IPADDRESS(subnet_) != 0 && FIRST_IPADDRESS(mask_) == 255 && SECOND_IPADDRESS(mask_) == 255;
}

void DiscoverDevices::OnBnClickedButtonAdd() {
  TraceScope trace(category::kPortMonitorUI, "DiscoverDevices::OnBnClickedButtonAdd");
  UpdateData();
  host_.TrimRight();
  if (isOneHost() && !UtilRuZi::IsValidInput(host_.GetString())) return refuse(IDS_INVALID_HOST);
  if (!isOneHost() && !isSubnetValid()) return refuse(IDS_INVALID_SUBNET);
  std::string address = isOneHost() ? host_.GetString() : toText(subnet_);
  std::string mask = isOneHost() ? "" : toText(mask_);
  if (!targets_.emplace(address, mask).second) return refuse(IDS_ALREADY_ADDED);

  int row = list_.InsertItem(list_.GetItemCount(), address.c_str());
  list_.SetItemText(row, 1, mask.c_str());
  list_.SetItemState(0, LVIS_FOCUSED, LVIS_FOCUSED);
  fitColumns();
  enableButtons();
}

void DiscoverDevices::refuse(UINT message) {
  showMessage(*this, message, IDS_ERROR, MB_OK);
  if (isOneHost())
    askAgain(hostField_);
  else
    maskField_.SetFocus();
}

void DiscoverDevices::OnBnClickedButtonRemove() {
  TraceScope trace(category::kPortMonitorUI, "DiscoverDevices::OnBnClickedButtonRemove");
  for (int row; (row = list_.GetNextItem(-1, LVNI_SELECTED)) != -1;) {
    targets_.erase(list_.GetItemText(row, 0).GetString());
    list_.DeleteItem(row);
  }
  if (targets_.empty())
    add_.SetFocus();
  else
    list_.SetFocus();
  enableButtons();
}

void DiscoverDevices::OnBnClickedButtonHelp() {
  UtilRuZi::LaunchHelpWebPage(*this, "#discover_hlp");
}

/// The list moves its selection behind this report.
void DiscoverDevices::OnListKeyDown(NMHDR*, LRESULT*) {
  PostMessage(kListKeyPressed);
}
LRESULT DiscoverDevices::OnListKeyPressed(WPARAM, LPARAM) {
  enableButtons();
  return 0;
}

void DiscoverDevices::enableButtons() {
  remove_.EnableWindow(list_.GetSelectedCount() > 0);
  ok_.EnableWindow(!targets_.empty());
}

void DiscoverDevices::fitColumns() {
  for (int column : {0, 1}) list_.SetColumnWidth(column, LVSCW_AUTOSIZE_USEHEADER);
}

}  // namespace kiv
