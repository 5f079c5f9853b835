#include "ui/ports/AddPortDlg.h"

#include <numeric>

#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "ui/ports/EditDeviceList.h"
#include "ui/ports/Messages.h"
#include "ui/ports/PortMonitor.h"
#include "ui/ports/SelectPort.h"
#include "ui/ports/SharedClient.h"

namespace kiv {
namespace {

constexpr UINT kPrintersDeleted = WM_USER + 457;

void note(const char* line) {
  log(category::kPortMonitorUI, kLogDetail, line);
}

}  // namespace

IMPLEMENT_DYNAMIC(AddPortDlg, AddressListDlg)

BEGIN_MESSAGE_MAP(AddPortDlg, AddressListDlg)
  ON_BN_CLICKED(IDC_ONE_ADDRESS, &AddPortDlg::OnBnClickedRadioSingleIPHostName)
  ON_BN_CLICKED(IDC_FROM_LIST, &AddPortDlg::OnBnClickedRadioDeviceList)
  ON_BN_CLICKED(IDC_KEEP_JOBS, &AddPortDlg::OnBnClickedCheckEnableteoj)
  ON_BN_CLICKED(IDC_HAS_TIMEOUT, &AddPortDlg::OnBnClickedCheckTimeout)
  ON_BN_CLICKED(IDOK, &AddPortDlg::OnBnClickedOk)
  ON_BN_CLICKED(IDC_EDIT_LIST, &AddPortDlg::OnBnClickedButtonEditlist)
  ON_BN_CLICKED(IDC_HELP_PAGE, &AddPortDlg::OnBnClickedButtonHelp)
  ON_EN_CHANGE(IDC_PORT_NAME, &AddPortDlg::enableButtons)
  ON_EN_CHANGE(IDC_ADDRESS, &AddPortDlg::enableButtons)
  ON_NOTIFY(LVN_INSERTITEM, IDC_DEVICES, &AddPortDlg::OnLvnInsertitemListDevicelist)
  ON_MESSAGE(kPrintersDeleted, &AddPortDlg::OnPrintersDeleted)
  ON_MESSAGE(kClearAddresses, &AddPortDlg::DeleteAllItemsInPrinterList)
END_MESSAGE_MAP()

void AddPortDlg::DoDataExchange(CDataExchange* exchange) {
  AddressListDlg::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_PORT_NAME, portNameField_);
  DDX_Control(exchange, IDC_ADDRESS, addressField_);
  DDX_Control(exchange, IDC_ONE_ADDRESS, oneAddress_);
  DDX_Control(exchange, IDC_FROM_LIST, fromList_);
  DDX_Control(exchange, IDC_EDIT_LIST, editList_);
  DDX_Control(exchange, IDOK, ok_);
  DDX_Text(exchange, IDC_PORT_NAME, portName_);
  DDV_MaxChars(exchange, portName_, kMostCharacters);
  DDX_Text(exchange, IDC_ADDRESS, address_);
  DDV_MaxChars(exchange, address_, kMostCharacters);
  keepJobs_.exchange(exchange);
}

BOOL AddPortDlg::OnInitDialog() {
  TraceScope trace(category::kPortMonitorUI, "AddPortDlg::OnInitDialog");
  AddressListDlg::OnInitDialog();
  SetWindowText(getText(IDS_ADD_PORT));
  DWORD keepsJobs = 0;
  LocalizedSettings().getLong(kPortSettings, "EnableTeoj", keepsJobs, kSharedKey);
  keepJobs_.show(LOBYTE(keepsJobs) != 0);
  oneAddress_.SetCheck(BST_CHECKED);
  OnBnClickedRadioSingleIPHostName();
  UtilRuZi::offerHelp(*GetDlgItem(IDC_HELP_PAGE));
  portNameField_.SetFocus();
  return FALSE;
}

void AddPortDlg::UpdateData() {
  AddressListDlg::UpdateData();
  address_.TrimRight();
  if (isFromList()) address_ = getSelectedAddress().c_str();
}

void AddPortDlg::OnBnClickedRadioSingleIPHostName() {
  addressField_.EnableWindow();
  enableList();
  enableButtons();
}

void AddPortDlg::OnBnClickedRadioDeviceList() {
  addressField_.EnableWindow(FALSE);
  enableList();
  enableButtons();
}

/// Also its button.
void AddPortDlg::enableList() {
  editList_.EnableWindow(isFromList() && !deletion_);
  bool canChoose = isFromList() && !deletion_ && devices_.GetItemCount() > 0;
  devices_.EnableWindow(canChoose);
  if (canChoose) devices_.SetItemState(0, LVIS_FOCUSED, LVIS_FOCUSED);
}

void AddPortDlg::enableButtons() {
  bool hasServer = isFromList() ? devices_.GetSelectedCount() > 0 : addressField_.GetWindowTextLength() > 0;
  ok_.EnableWindow(!deletion_ && hasServer && portNameField_.GetWindowTextLength() > 0);
}

LRESULT AddPortDlg::DeleteAllItemsInPrinterList(WPARAM, LPARAM) {
  devices_.DeleteAllItems();
  enableButtons();
  return 0;
}

void AddPortDlg::OnBnClickedButtonEditlist() {
  TraceScope trace(category::kPortMonitorUI, "AddPortDlg::OnBnClickedButtonEditlist");
  EditDeviceList editor(this);
  if (editor.DoModal() != IDOK || editor.GetDeviceListToRemove().empty()) return;
  devices_.InsertItem(0, getText(IDS_DELETING));
  auto remove = [this, addresses = editor.GetDeviceListToRemove()]() -> WPARAM {
    notRemoved_ = UtilRuZi::deletePrinters(addresses);
    return 0;
  };
  deletion_.emplace(
      *this,
      std::initializer_list<int>{IDC_ONE_ADDRESS, IDC_FROM_LIST, IDC_DEVICES, IDC_EDIT_LIST, IDOK, IDCANCEL},
      remove, kPrintersDeleted);
  portNameField_.SetFocus();
}

LRESULT AddPortDlg::OnPrintersDeleted(WPARAM, LPARAM) {
  if (!deletion_) return 0;
  deletion_.reset();
  listAgain();
  enableList();
  enableButtons();
  if (notRemoved_.empty()) return 0;
  note("Following Printers Could Not Be Removed");
  for (const auto& [address, portName] : std::exchange(notRemoved_, {})) {
    note((" IP Address/Hostname: " + address).c_str());
    note((" Associated Portname: " + portName).c_str());
  }
  showMessage(*this, IDS_NOT_REMOVED, IDS_ERROR, MB_ICONERROR);
  return 0;
}

void AddPortDlg::OnBnClickedOk() {
  TraceScope trace(category::kPortMonitorUI, "AddPortDlg::OnBnClickedOk");
  UpdateData();
  if (!isInputValid() || !keepJobs_.takeTimeout()) return;
  CWaitCursor wait;
  auto code = selectDevice();
  if (!code) return;
  errorCode_ = trace.result(*code);
  if (errorCode_ == ERROR_SUCCESS) EndDialog(IDOK);
}

bool AddPortDlg::isInputValid() {
  bool hasName = UtilRuZi::IsValidInput(GetPortname());
  if (hasName && UtilRuZi::IsValidInput(GetIPAddHostname())) return true;
  note(hasName ? " Error while valdating Hostname or IPAddress" : " Error while valdating Portname");
  showMessage(*this, IDS_INVALID_INPUT, IDS_ERROR, MB_ICONERROR);
  if (hasName)
    askForAddress();
  else
    askAgain(portNameField_);
  return false;
}

void AddPortDlg::askForAddress() {
  if (isFromList())
    devices_.SetFocus();
  else
    askAgain(addressField_);
}

std::optional<int> AddPortDlg::selectDevice() {
  if (int code = PortMonitor::doValidatePortName(GetPortname())) {
    note(" Error in PortMonitor::doValidatePortName");
    if (code == ERROR_DUP_NAME)
      showMessage(*this, IDS_DUPLICATE_NAME, IDS_DUPLICATE_NAME_CAPTION, MB_ICONERROR);
    else
      showFailure(*this, code);
    askAgain(portNameField_);
    return code;
  }

  std::string server;
  setStringProperty(server, property::kAddress, GetIPAddHostname());
  int code = PortMonitor::doDiscoverPrintServer(server);
  if (code == ERROR_NOT_FOUND) return selectPort(server);
  if (code != ERROR_SUCCESS) note(" Error in PortMonitor::doDiscoverPrintServer ");
  if (code == ERROR_INCORRECT_ADDRESS) return reportNotFound(code);
  if (code == ERROR_ALREADY_EXISTS) {
    showMessage(*this, IDS_HAS_PORT, IDS_HAS_PORT_CAPTION, MB_OK);
    askForAddress();
  }
  return code;
}

int AddPortDlg::reportNotFound(int code) {
  showMessage(*this, IDS_NOT_FOUND, IDS_NOT_FOUND_CAPTION, MB_ICONWARNING);
  askForAddress();
  return code;
}

std::optional<int> AddPortDlg::selectPort(const std::string& server) {
  BYTE counts[3] = {};
  if (int code = PortMonitor::doEnumExternalAdapter(server, counts)) {
    note(" Error in PortMonitor::doEnumExternalAdapter ");
    return code;
  }
  // Without a choice the monitor would go on with the device that it selected for somebody before.
  int count = std::accumulate(std::begin(counts), std::end(counts), 0);
  if (count == 0 || count > SelectPortPage::kMostPorts) return reportNotFound(ERROR_NOT_FOUND);

  SelectPortPage page;
  page.Initialize(counts);
  AddPortSheet sheet(getText(IDS_SELECT_PORT), this);
  sheet.AddPage(&page);
  sheet.m_psh.dwFlags |= PSH_NOAPPLYNOW;
  if (sheet.DoModal() != IDOK) return {};
  int code = PortMonitor::doSetPortType(page.getPortType());
  if (code != ERROR_SUCCESS) note(" Error in PortMonitor::doSetPortType ");
  return code;
}

int AddPortDlg::SetTEOJ() {
  TraceScope trace(category::kPortMonitorUI, "AddPortDlg::SetTEOJ");
  auto client = SharedClient::acquire();
  DWORD handle = 0;
  if (int code = client->enumSpecificPrinter(portName_.GetString(), &handle)) {
    note(" Error in enumSpecificPrinter at AddPort::SetTEOJ()");
    return trace.result(code);
  }
  int code = client->setLongPrinter(handle, property::kTrueEndOfJob, LONG{keepJobs_.isOn()});
  if (code != ERROR_SUCCESS)
    note(" Error in setLongPrinter while setting TEOJ");
  else
    keepJobs_.saveTimeout();
  return trace.result(code);
}

}  // namespace kiv
