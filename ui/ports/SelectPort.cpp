/*
 * Offers the ports of a print server in a combo box and keeps the type of the chosen one.
 * Initialize fills ports_ and has to come before the page is shown, since OnInitDialog copies the
 * labels into the list once. From then on a position in the list is an index into ports_, so both
 * must keep the same order.
 */
#include "ui/ports/SelectPort.h"

#include "ui/ports/Messages.h"

namespace kiv {

IMPLEMENT_DYNAMIC(SelectPortPage, CPropertyPage)
IMPLEMENT_DYNAMIC(AddPortSheet, CPropertySheet)

BEGIN_MESSAGE_MAP(SelectPortPage, CPropertyPage)
  ON_CBN_SELCHANGE(IDC_PORT_TYPE, &SelectPortPage::OnCbnSelchangePortTypeControl)
  ON_CBN_SELENDOK(IDC_PORT_TYPE, &SelectPortPage::OnCbnSelendokPorttype)
END_MESSAGE_MAP()

void SelectPortPage::DoDataExchange(CDataExchange* exchange) {
  CPropertyPage::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_PORT_TYPE, list_);
}

void SelectPortPage::Initialize(const BYTE (&counts)[3]) {
  const struct {
    const char* type;
    CString label;
  } kKinds[] = {{"Lpt", getText(IDS_PARALLEL)}, {"Com", getText(IDS_SERIAL)}, {"Usb", "Usb"}};
  ports_.clear();
  for (size_t kind = 0; kind < std::size(kKinds); ++kind) {
    // Counts of 1, 0 and 2 give Lpt1, Usb1 and Usb2.
    for (int number = 1; number <= counts[kind]; ++number) {
      std::string digits = std::to_string(number);
      ports_.push_back({kKinds[kind].type + digits, kKinds[kind].label + " " + digits.c_str()});
    }
  }
}

BOOL SelectPortPage::OnInitDialog() {
  CPropertyPage::OnInitDialog();
  for (const Port& port : ports_) list_.AddString(port.label);
  enableOk(!ports_.empty());
  if (ports_.empty()) return TRUE;
  list_.SetCurSel(0);
  // SetCurSel sends no notification, so the first port is taken over by this call.
  OnCbnSelendokPorttype();

  // The opened list shows three ports at a time.
  constexpr int kShown = 3, kEdges = 4;
  CRect field;
  list_.GetWindowRect(&field);
  int height =
      list_.GetItemHeight(-1) + kShown * list_.GetItemHeight(0) + kEdges * GetSystemMetrics(SM_CYEDGE);
  // The height of a combo box's window includes its opened list.
  list_.SetWindowPos(nullptr, 0, 0, field.Width(), height, SWP_NOMOVE | SWP_NOZORDER);
  return TRUE;
}

void SelectPortPage::enableOk(bool enable) {
  // The button belongs to the sheet, not to this page.
  if (CWnd* ok = GetParent()->GetDlgItem(IDOK)) ok->EnableWindow(enable);
}

void SelectPortPage::OnCbnSelchangePortTypeControl() {
  enableOk(list_.GetCurSel() != CB_ERR);
}

void SelectPortPage::OnCbnSelendokPorttype() {
  int index = list_.GetCurSel();
  // A choice that is broken off does not come here and leaves chosen_ as it was.
  if (index != CB_ERR) chosen_ = ports_[static_cast<size_t>(index)].type;
}

}  // namespace kiv
