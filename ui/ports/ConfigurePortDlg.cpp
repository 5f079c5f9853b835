#include "ui/ports/ConfigurePortDlg.h"

#include "framework/log/Logger.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "ui/ports/Messages.h"
#include "ui/ports/SharedClient.h"
#include "ui/ports/UtilRuZi.h"

namespace kiv {
namespace {

constexpr UINT kShowProperties = WM_USER + 453;
constexpr UINT kRetrieveStatus = WM_USER + 454;
constexpr UINT kStatusRetrieved = WM_USER + 455;
constexpr int kStatusRow = 5;

void note(const char* line, int code) {
  log(category::kPortMonitorUI, kLogDetail, [&] { return StringBuilder(line) << code; });
}

}  // namespace

IMPLEMENT_DYNAMIC(ConfigurePortDlg, CDialog)

BEGIN_MESSAGE_MAP(ConfigurePortDlg, CDialog)
  ON_WM_PAINT()
  ON_BN_CLICKED(IDC_SERVER_PAGE, &ConfigurePortDlg::OnBnClickedPrintServerProperties)
  ON_BN_CLICKED(IDC_REFRESH, &ConfigurePortDlg::OnBnClickedRefresh)
  ON_BN_CLICKED(IDC_KEEP_JOBS, &ConfigurePortDlg::OnBnClickedCheckEnableteoj)
  ON_BN_CLICKED(IDC_HAS_TIMEOUT, &ConfigurePortDlg::OnBnClickedCheckTimeout)
  ON_MESSAGE(kShowProperties, &ConfigurePortDlg::DisplayPrinterProperties)
  ON_MESSAGE(kRetrieveStatus, &ConfigurePortDlg::RetrieveCommStatus)
  ON_MESSAGE(kStatusRetrieved, &ConfigurePortDlg::UpdateStatus)
END_MESSAGE_MAP()

void ConfigurePortDlg::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_PROPERTIES, properties_);
  DDX_Control(exchange, IDC_SERVER_PAGE, serverPage_);
  DDX_Control(exchange, IDC_REFRESH, refresh_);
  keepJobs_.exchange(exchange);
}

BOOL ConfigurePortDlg::OnInitDialog() {
  TraceScope trace(category::kPortMonitorUI, "ConfigurePortDlg::OnInitDialog");
  CDialog::OnInitDialog();
  SetWindowText(CString(portName_.c_str()) + " " + getText(IDS_PROPERTIES));
  properties_.SetExtendedStyle(LVS_EX_FULLROWSELECT);
  properties_.InsertColumn(0, getText(IDS_PROPERTY));
  properties_.InsertColumn(1, getText(IDS_VALUE));
  fitColumns();
  serverPage_.EnableWindow(FALSE);
  refresh_.EnableWindow(FALSE);
  PostMessage(kShowProperties);
  return TRUE;
}

/// The person sees the dialog before a worker asks the printer.
void ConfigurePortDlg::OnPaint() {
  if (!std::exchange(isPainted_, true)) PostMessage(kRetrieveStatus);
  Default();
}

LRESULT ConfigurePortDlg::DisplayPrinterProperties(WPARAM, LPARAM) {
  TraceScope trace(category::kPortMonitorUI, "ConfigurePortDlg::DisplayPrinterProperties");
  auto client = SharedClient::acquire();
  if (int code = client->enumSpecificPrinter(portName_.c_str(), &printer_)) return trace.result(code);

  addRow(IDS_PORT_NAME, portName_.c_str());
  addRow(IDS_ADDRESS, getValue(property::kAddress));
  addRow(IDS_MODEL, getValue(property::kAdapterModelName));
  addRow(IDS_TRANSPORT, getValue(property::kTransport));
  addRow(IDS_HARDWARE_ADDRESS, getHardwareAddress());
  addRow(IDS_STATUS, getText(IDS_RETRIEVING));
  fitColumns();
  serverPage_.EnableWindow();
  serverPage_.SetFocus();

  LONG keepsJobs = 0;
  if (int code = client->getLongPrinter(printer_, property::kTrueEndOfJob, &keepsJobs)) {
    note(" getLongPrinter() returns error for KEY_TEOJ. rc = ", code);
    keepsJobs = 0;
  }
  keepJobs_.show(keepsJobs != 0);
  return 0;
}

void ConfigurePortDlg::addRow(UINT label, const CString& value) {
  int row = properties_.InsertItem(properties_.GetItemCount(), getText(label));
  properties_.SetItemText(row, 1, value);
}

CString ConfigurePortDlg::getValue(const char* descriptor) const {
  std::string text;
  UtilRuZi::readText(*SharedClient::acquire(), printer_, descriptor, text);
  return text.empty() ? getText(IDS_NOT_AVAILABLE) : CString(text.c_str());
}

CString ConfigurePortDlg::getHardwareAddress() const {
  BYTE address[6] = {};
  LONG length = 0;
  int code = SharedClient::acquire()->getByteArrayPrinter(printer_, property::kMacAddress, address,
                                                          LONG{sizeof address}, &length);
  CString text = code == ERROR_SUCCESS ? CString(toHexString(address, sizeof address).c_str())
                                       : getText(IDS_NOT_AVAILABLE);
  return text.MakeUpper();
}

void ConfigurePortDlg::fitColumns() {
  for (int column : {0, 1}) properties_.SetColumnWidth(column, LVSCW_AUTOSIZE_USEHEADER);
}

/// Does nothing while a worker is under way already, or nothing is known of the port.
LRESULT ConfigurePortDlg::RetrieveCommStatus(WPARAM, LPARAM) {
  if (status_ || properties_.GetItemText(kStatusRow, 1) != getText(IDS_RETRIEVING)) return 0;
  auto isActive = [client = SharedClient::acquire(), printer = printer_]() -> WPARAM {
    TraceScope trace(category::kPortMonitorUI, "ConfigurePortDlg::RetrieveStatusThreadFunc");
    int code = trace.result(client->openPrinter(printer));
    client->closePrinter(printer);
    return code == ERROR_SUCCESS;
  };
  status_.emplace(*this, std::initializer_list<int>{IDC_REFRESH, IDOK, IDCANCEL}, isActive, kStatusRetrieved);
  return 0;
}

LRESULT ConfigurePortDlg::UpdateStatus(WPARAM isActive, LPARAM) {
  status_.reset();
  properties_.SetItemText(kStatusRow, 1, getText(isActive ? IDS_ACTIVE : IDS_INACTIVE));
  refresh_.EnableWindow();
  return 0;
}

void ConfigurePortDlg::OnBnClickedRefresh() {
  properties_.DeleteAllItems();
  refresh_.EnableWindow(FALSE);
  DisplayPrinterProperties();
  RetrieveCommStatus();
}

void ConfigurePortDlg::OnBnClickedPrintServerProperties() {
  UtilRuZi::browse(*this, UtilRuZi::getPageOf(getValue(property::kAddress).GetString()));
}

void ConfigurePortDlg::OnOK() {
  TraceScope trace(category::kPortMonitorUI, "ConfigurePortDlg::OnOK");
  if (!GetDlgItem(IDOK) || !keepJobs_.takeTimeout()) return;
  int code =
      SharedClient::acquire()->setLongPrinter(printer_, property::kTrueEndOfJob, LONG{keepJobs_.isOn()});
  if (code != ERROR_SUCCESS)
    note(" Error in setLongPrinter rc = ", code);
  else
    code = keepJobs_.saveTimeout();
  if (trace.result(code) == ERROR_SUCCESS)
    EndDialog(IDOK);
  else
    showFailure(*this, code);
}

}  // namespace kiv
