/*
 * Shows the printers that the program has found and passes on what people want done with them.
 * Records come in through show(), which copies them, refills the list and ends in showBusy(); the
 * button handlers go out through ask(), which calls the program's handler. The number of the
 * selected row links both, as chosen() takes it for the index into printers_. During ask() the
 * program may replace the records or destroy the window, so the handlers pass copies and look at
 * m_hWnd before they go on with the window.
 */
#include "ui/network/PrintersDlg.h"

#include <algorithm>

#include "ui/network/Questions.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/dialogs/getText.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {
namespace {

/// One without a port has only the number of its network adapter.
CString nameOf(const GuiPrinterRecord& printer) {
  const std::string port = getField(printer.portName);
  return port.empty() ? getText(IDS_NEW_PRINTER) + getField(printer.macAddress).c_str()
                      : CString(port.c_str());
}

/// What people have typed and clicked at a window that could not hear them must not reach what it shows next.
void forgetInput() {
  MSG message;
  // Mouse messages are looked for once no key is left, and the loop ends when neither kind is
  // queued. Others, such as WM_PAINT, stay in the queue.
  while (PeekMessageA(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE) ||
         PeekMessageA(&message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST, PM_REMOVE)) {
  }
}

}  // namespace

BEGIN_MESSAGE_MAP(PrintersDlg, CDialog)
  ON_BN_CLICKED(IDC_INSTALL, &PrintersDlg::OnInstall)
  ON_BN_CLICKED(IDC_SEARCH, &PrintersDlg::OnSearch)
  ON_BN_CLICKED(IDC_ADDRESS, &PrintersDlg::OnAddress)
  ON_BN_CLICKED(IDC_NETWORKS, &PrintersDlg::OnNetworks)
  ON_NOTIFY(LVN_ITEMCHANGED, IDC_PRINTERS, &PrintersDlg::OnChosen)
  ON_WM_HELPINFO()
END_MESSAGE_MAP()

/// In the help of the installation.
BOOL PrintersDlg::OnHelpInfo(HELPINFO*) {
  return WinHelpA(*this, getOwnFolder() + "vrkbtsa.hlp", HELP_CONTEXT, IDH_NETWORK_PRINTERS);
}

// ---- what the program says ----------------------------------------------------------------------------------

void PrintersDlg::open() {
  Create(IDD_PRINTERS);
  ShowWindow(SW_SHOW);
  SetForegroundWindow();
}

BOOL PrintersDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  SetWindowText(getText(IDS_CAPTION));
  setPicture(IDC_BANNER, IDB_BANNER, CTransStaticBmp::TopLeft);
  setPicture(IDC_PRINTER, IDB_PRINTER);
  setPicture(IDC_RULE, IDB_RULE);
  transbkstatic& title = setLabel(IDC_TITLE, getText(IDS_CAPTION), true);
  title.SetSize(120);
  title.SetTextColor(RGB(132, 132, 132));
  // With a ground of its own it shows a new text at once, and not after the next message.
  label(IDC_STATE).SetBkColor(RGB(255, 255, 255));
  addButton(IDC_INSTALL, IDS_INSTALL);
  addButton(IDC_SEARCH, IDS_SEARCH);
  addButton(IDC_ADDRESS, IDS_GIVE_ADDRESS);
  addButton(IDC_NETWORKS, IDS_NETWORKS);
  addButton(IDCANCEL, IDS_CLOSE);
  if (!isInstalling_) GetDlgItem(IDC_INSTALL)->ShowWindow(SW_HIDE);

  list_.SubclassDlgItem(IDC_PRINTERS, this);
  list_.SetExtendedStyle(LVS_EX_FULLROWSELECT);
  int column = 0;
  // addRow() fills these columns by number: 0 is the name, 1 the address, 2 the model and 3 what
  // the printer needs.
  for (const auto& [text, width] :
       {std::pair{IDS_NAME, 212}, {IDS_ADDRESS, 106}, {IDS_MODEL, 126}, {IDS_NEEDS, 74}})
    list_.InsertColumn(column++, getText(text), LVCFMT_LEFT, width);
  enableButtons();
  return TRUE;
}

void PrintersDlg::addButton(int control, UINT text) {
  // The pictures have consecutive resource numbers, the third being the one for a disabled button.
  setButton(control, getText(text), IDB_BUTTON, IDB_BUTTON + 1)
      .SetDisabledBitmap(IDB_BUTTON + 2, kTransparent);
}

void PrintersDlg::showBusy(bool isBusy) {
  if (!m_hWnd) return;
  // This has to come before the buttons are enabled, or an old click would press one of them.
  if (!isBusy) forgetInput();
  isBusy_ = isBusy;
  if (isBusy) list_.SetFocus();  // a button that is disabled would keep all keys to itself
  enableButtons();
  say(isBusy ? work_ : printers_.empty() ? IDS_NONE_FOUND : isInstalling_ ? IDS_CHOOSE : IDS_FOUND);
  // RDW_UPDATENOW paints within this call. A mere invalidation would wait for messages, which
  // nobody handles during a search.
  RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
}

void PrintersDlg::show(std::span<const GuiPrinterRecord> printers, std::span<const GuiSubnet> subnets) {
  if (!m_hWnd) return;
  const GuiPrinterRecord* before = chosen();
  // The handle is saved now because the pointer leads into printers_, which the next assignment
  // overwrites.
  const DWORD handle = before ? before->handle : 0;
  printers_.assign(printers.begin(), printers.end());
  subnets_.assign(subnets.begin(), subnets.end());
  list_.DeleteAllItems();
  for (const GuiPrinterRecord& printer : printers_) addRow(printer);
  choose(handle);
  // The busy state stays as it is, but the text and the buttons must follow the new records.
  showBusy(isBusy_);
}

void PrintersDlg::addRow(const GuiPrinterRecord& printer) {
  // Rows are appended in the order of printers_, so that row and index agree.
  const int row = list_.InsertItem(list_.GetItemCount(), nameOf(printer));
  list_.SetItemText(row, 1, getField(printer.ipAddress).c_str());
  list_.SetItemText(row, 2, getField(printer.modelName).c_str());
  if (!printer.isConfigured) list_.SetItemText(row, 3, getText(IDS_NEEDS_ADDRESS));
}

/// Where there is only one printer, it is that.
void PrintersDlg::choose(DWORD handle) {
  auto found = std::ranges::find(printers_, handle, &GuiPrinterRecord::handle);
  // If the chosen printer has gone and two others are left, neither is selected; if one is left,
  // it is.
  if (found == printers_.end() && printers_.size() == 1) found = printers_.begin();
  if (found == printers_.end()) return;
  constexpr UINT kChosen = LVIS_SELECTED | LVIS_FOCUSED;
  list_.SetItemState(static_cast<int>(found - printers_.begin()), kChosen, kChosen);
}

// ---- what people do -----------------------------------------------------------------------------------------

const GuiPrinterRecord* PrintersDlg::chosen() const {
  const int row = list_.GetNextItem(-1, LVNI_SELECTED);
  // show() replaces printers_ before it empties the list, so a row may briefly lie beyond the end.
  return row < 0 || row >= std::ssize(printers_) ? nullptr : &printers_[row];
}

void PrintersDlg::OnChosen(NMHDR*, LRESULT* result) {
  *result = 0;
  enableButtons();
}

void PrintersDlg::enableButtons() {
  const GuiPrinterRecord* printer = chosen();
  auto enable = [this](int control, bool isEnabled) {
    CWnd& button = *GetDlgItem(control);
    if (button.IsWindowEnabled() == isEnabled) return;
    button.EnableWindow(isEnabled);
    RedrawUnder(button);
  };
  enable(IDC_INSTALL, !isBusy_ && isInstalling_ && printer && printer->portName[0]);
  enable(IDC_ADDRESS, !isBusy_ && printer);
  for (int control : {IDC_SEARCH, IDC_NETWORKS, IDCANCEL}) enable(control, !isBusy_);
}

void PrintersDlg::say(UINT text) {
  label(IDC_STATE).SetWindowText(getText(text));
}

void PrintersDlg::OnInstall() {
  if (const GuiPrinterRecord* printer = chosen()) {
    // The handler takes a writable pointer, and a show() in the meantime would invalidate one into
    // printers_.
    GuiPrinterRecord copy = *printer;
    ask(kGuiInstallToPort, copy.portName);
  }
}

void PrintersDlg::OnAddress() {
  const GuiPrinterRecord* printer = chosen();
  if (!printer) return;
  GuiPrinterRecord wanted = *printer;
  if (!AddressDlg(nameOf(wanted), wanted.ipAddress, this).ask()) return;

  // showBusy() shows this text when the program reports that it is busy, so it is set before the
  // question and put back right after it.
  work_ = IDS_GIVING_ADDRESS;
  const LONG answer = ask(kGuiSetAddress, &wanted);
  work_ = IDS_SEARCHING;
  if (!m_hWnd) return;
  if (answer == kAddressSet) {
    ask(kGuiRefresh);
    return;
  }
  const UINT reason = answer == kAddressRefused ? IDS_ADDRESS_REFUSED
                      : answer == kAddressBusy  ? IDS_ADDRESS_BUSY
                                                : IDS_ADDRESS_FAILED;
  QnlMessageBox(*this, getText(reason), getText(IDS_CAPTION), MB_ICONEXCLAMATION);
}

void PrintersDlg::OnNetworks() {
  // A cancelled dialog leaves subnets_ untouched.
  std::vector<GuiSubnet> wanted = subnets_;
  if (!NetworksDlg(wanted, this).ask()) return;
  ask(kGuiSetSubnets, wanted.data(), static_cast<LONG>(wanted.size()));
  if (m_hWnd) ask(kGuiRefresh);
}

}  // namespace kiv
