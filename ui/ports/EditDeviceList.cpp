#include "ui/ports/EditDeviceList.h"

#include <afxdlgs.h>

#include "framework/log/Logger.h"
#include "ui/ports/Messages.h"
#include "ui/ports/PrintServerList.h"
#include "ui/ports/WaitDlg.h"

namespace kiv {
namespace {

constexpr UINT kImported = WM_USER + 462;
constexpr UINT kExported = WM_USER + 463;

constexpr char kFilter[] = "Print Server List Files (*.lst)|*.lst|All Files (*.*)|*.*||";

/// "Importing Printers from adapters.lst ..."
CString makeStatus(UINT what, UINT how, const CString& file) {
  return getText(what) + " " + getText(how) + " " + file + " ...";
}

}  // namespace

IMPLEMENT_DYNAMIC(EditDeviceList, AddressListDlg)

BEGIN_MESSAGE_MAP(EditDeviceList, AddressListDlg)
  ON_BN_CLICKED(IDC_DISCOVER, &EditDeviceList::OnBnClickedButtonDiscover)
  ON_BN_CLICKED(IDC_IMPORT, &EditDeviceList::OnBnClickedButtonImport)
  ON_BN_CLICKED(IDC_EXPORT, &EditDeviceList::OnBnClickedButtonExport)
  ON_BN_CLICKED(IDC_REMOVE, &EditDeviceList::OnBnClickedButtonRemove)
  ON_BN_CLICKED(IDC_SELECT_ALL, &EditDeviceList::OnBnClickedButtonSelectAll)
  ON_BN_CLICKED(IDC_HELP_PAGE, &EditDeviceList::OnBnClickedButtonHelp)
  ON_NOTIFY(LVN_INSERTITEM, IDC_DEVICES, &EditDeviceList::OnItemInserted)
  ON_MESSAGE(kImported, &EditDeviceList::OnImported)
  ON_MESSAGE(kExported, &EditDeviceList::OnExported)
END_MESSAGE_MAP()

void EditDeviceList::DoDataExchange(CDataExchange* exchange) {
  AddressListDlg::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_EXPORT, export_);
  DDX_Control(exchange, IDC_REMOVE, remove_);
  DDX_Control(exchange, IDC_SELECT_ALL, selectAll_);
  DDX_Control(exchange, IDOK, ok_);
}

BOOL EditDeviceList::OnInitDialog() {
  TraceScope trace(category::kPortMonitorUI, "EditDeviceList::OnInitDialog");
  AddressListDlg::OnInitDialog();
  SetWindowText(getText(IDS_EDIT_LIST));
  UtilRuZi::offerHelp(*GetDlgItem(IDC_HELP_PAGE));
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

void EditDeviceList::OnBnClickedButtonImport() {
  TraceScope trace(category::kPortMonitorUI, "EditDeviceList::OnBnClickedButtonImport");
  CFileDialog question(TRUE, ".lst", nullptr, OFN_FILEMUSTEXIST, kFilter, this);
  const CString title = getText(IDS_IMPORT_TITLE);
  question.m_ofn.lpstrTitle = title;
  if (question.DoModal() != IDOK) return;
  auto file = std::make_shared<CFile>();
  if (!file->Open(question.GetPathName(), CFile::modeRead | CFile::shareDenyWrite))
    return showMessage(*this, IDS_CANNOT_READ, IDS_ERROR, MB_OK);
  startFileWork(
      makeStatus(IDS_IMPORTING, IDS_FROM, question.GetFileName()),
      [file]() -> WPARAM {
        int answer = ERROR_SUCCESS;
        if (guard([&] { answer = PrintServerList::importFrom(*file); })) return IDS_CANNOT_READ;
        return answer ? IDS_NO_PORT_NAMES : 0;
      },
      kImported);
}

void EditDeviceList::OnBnClickedButtonExport() {
  TraceScope trace(category::kPortMonitorUI, "EditDeviceList::OnBnClickedButtonExport");
  CFileDialog question(FALSE, ".lst", "adapters.lst", OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT, kFilter, this);
  const CString title = getText(IDS_EXPORT_TITLE);
  question.m_ofn.lpstrTitle = title;
  if (question.DoModal() != IDOK) return;
  auto file = std::make_shared<CFile>();
  if (!file->Open(question.GetPathName(), CFile::modeCreate | CFile::modeWrite))
    return showMessage(*this, IDS_CANNOT_CREATE, IDS_ERROR, MB_OK);
  std::vector<std::string> addresses;
  for (int row = 0; row < devices_.GetItemCount(); ++row)
    addresses.push_back(devices_.GetItemText(row, 0).GetString());
  startFileWork(
      makeStatus(IDS_EXPORTING, IDS_TO, question.GetFileName()),
      [file, addresses]() -> WPARAM {
        return guard([&] { PrintServerList::exportTo(*file, addresses); }) ? IDS_CANNOT_CREATE : 0;
      },
      kExported);
}

void EditDeviceList::startFileWork(const CString& status, std::function<WPARAM()> work, UINT message) {
  devices_.InsertItem(0, status);
  fileWork_.emplace(*this,
                    std::initializer_list<int>{IDC_DEVICES, IDC_DISCOVER, IDC_IMPORT, IDC_EXPORT, IDC_REMOVE,
                                               IDC_SELECT_ALL, IDOK, IDCANCEL},
                    std::move(work), message);
  SetFocus();  // keys go nowhere meanwhile
}

bool EditDeviceList::endFileWork() {
  if (!fileWork_) return false;
  fileWork_.reset();
  devices_.DeleteItem(0);
  enableButtons();
  return true;
}

LRESULT EditDeviceList::OnImported(WPARAM failure, LPARAM) {
  if (!endFileWork()) return 0;
  listAllAgain();
  devices_.SetFocus();
  if (failure) showMessage(*this, static_cast<UINT>(failure), IDS_ERROR, MB_OK);
  return 0;
}

LRESULT EditDeviceList::OnExported(WPARAM failure, LPARAM) {
  if (!endFileWork()) return 0;
  export_.SetFocus();
  if (failure) showMessage(*this, static_cast<UINT>(failure), IDS_ERROR, MB_OK);
  return 0;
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

void EditDeviceList::enableButtons() {
  if (fileWork_) return;
  remove_.EnableWindow(devices_.GetSelectedCount() > 0);
  selectAll_.EnableWindow(devices_.GetItemCount() > 0);
  export_.EnableWindow(devices_.GetItemCount() > 0);
}

}  // namespace kiv
