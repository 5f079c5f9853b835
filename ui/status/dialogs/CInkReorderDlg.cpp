/*
 * Shows the ink levels, a warning, the unit badge and a list of countries with telephone numbers,
 * and leads to the web shop. OnInitDialog ties the controls to their members and hands the tanks
 * to ink_, which paint then draws. The badge is stored both on ordering and on closing.
 * OrderOnline takes another path: it needs no window and so touches no control.
 */
#include "ui/status/dialogs/CInkReorderDlg.h"

#include "setup/Product.h"
#include "ui/status/dialogs/LowInk.h"
#include "ui/status/resources/dialogs.h"
#include "ui/util/registry/RegistryValues.h"

namespace kiv {

/// From when on people are told that an ink is running out: the installation of the driver says it.
static UINT findLowInkText(const INKINFO& ink) {
  // These limits stand when the key cannot be opened, and each stands alone when its value is
  // missing: with only LowInkAlert set to 5, the pair is 5 and 25.
  LONG alert = 10, warning = 25;
  CRegistry supplies;
  if (supplies.Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\VORN\\SUPPLIES\\" PRODUCT_NAME, 0, KEY_READ)) {
    alert = static_cast<LONG>(readNumber(supplies, "LowInkAlert").value_or(alert));
    warning = static_cast<LONG>(readNumber(supplies, "LowInkWarning").value_or(warning));
  }
  return getLowInkText(ink, alert, warning);
}

BEGIN_MESSAGE_MAP(CInkReorderDlg, CentreDialog)
  ON_BN_CLICKED(IDC_ORDER_ONLINE, &CInkReorderDlg::OnOrder)
  ON_BN_CLICKED(IDC_REORDER_CLOSE, &CInkReorderDlg::OnClosed)
  ON_CBN_SELCHANGE(IDC_COUNTRY, &CInkReorderDlg::OnCountry)
END_MESSAGE_MAP()

CInkReorderDlg::CInkReorderDlg(CTSATabDlg& centre) : WhiteWindow(IDD_REORDER, kInkReorder, centre) {}

BOOL CInkReorderDlg::OnInitDialog() {
  shared().spy.OutputData("CInkReorderDlg::OnInitDialog()");
  for (WORD item : {0x601A, 0x601B, 0x601C, 0x601D}) shared().usage.WriteData(item, centre.serialNumber());
  const BOOL result = WhiteWindow::OnInitDialog();
  SetWindowText(centre.printer() + getText(IDS_REORDER_TITLE));
  setPicture(IDC_REORDER_HEADER, IDB_REORDER_HEADER, CTransStaticBmp::TopLeft);
  setPicture(IDC_WEB_PICTURE, IDB_WEB);
  setPicture(IDC_PHONE_PICTURE, IDB_PHONE);
  setButton(IDC_REORDER_CLOSE, IDS_CLOSE, IDB_REORDER_BUTTON, IDB_REORDER_BUTTON_DOWN);
  setLink(IDC_ORDER_ONLINE, IDS_SHOP, IDB_WEB_LINK, 20);
  for (int control :
       {IDC_REORDER_HEADING, IDC_REORDER_WEB, IDC_REORDER_PHONE, IDC_REORDER_LEVELS, IDC_REORDER_BADGE})
    label(control).SetBold();
  constexpr int kFactor = 12;
  label(IDC_REORDER_HEADING).SetSize(getSize(IDS_HEADING_SIZE, kFactor));
  for (int control : {IDC_REORDER_WEB_TEXT, IDC_REORDER_PHONE_TEXT, IDC_REORDER_BADGE_TEXT}) label(control);

  badge_.SubclassDlgItem(IDC_BADGE, this);
  badge_.SetWindowText(centre.serialNumber());
  const UINT lowInk = findLowInkText(centre.ink);
  // Zero means that there is nothing to tell, and the label is left empty. A COLORREF has red in
  // its lowest byte, so 0x0000FF is red.
  setLabel(IDC_LOW_INK, lowInk ? getText(lowInk) : CString()).SetTextColor(0x0000FF);

  constexpr int kTanks[] = {IDC_TANK_1, IDC_TANK_2, IDC_TANK_3, IDC_TANK_4};
  for (size_t i = 0; i < std::size(kTanks); ++i) tanks_[i].SubclassDlgItem(kTanks[i], this);
  constexpr auto kPictures = CGUIInkTank::kPictures;
  ink_.SetInkInfo(&centre.ink, nullptr);
  ink_.InitializeInkTanks(&tanks_[0], kPictures, &tanks_[1], kPictures, &tanks_[2], kPictures, &tanks_[3],
                          kPictures);
  showCountries();
  return result;
}

void CInkReorderDlg::showCountries() {
  countries_.SubclassDlgItem(IDC_COUNTRY, this);
  phones_.GetPhoneNumberList();
  const CString own = phones_.ReadMyLocaleKey(getOption("IDO_KEY_NAME_MYLOCALE"));
  // Row 0 is chosen when no locale equals the stored one. If several rows do, the last wins, as
  // the loop runs on.
  int chosen = 0;
  for (int i = 0; i < phones_.m_nCount; ++i) {
    const auto row = static_cast<size_t>(i);
    // OnCountry uses the row as an index into m_strLocaleList, so the box must keep this order.
    countries_.AddString(phones_.m_strPhoneList[row]);
    if (phones_.m_strLocaleList[row] == own) chosen = i;
  }
  // SetCurSel sends no CBN_SELCHANGE, so this first choice is not written back by OnCountry.
  countries_.SetCurSel(chosen);
  OEMTeleIni::ExpandCombobox(countries_);
}

void CInkReorderDlg::paint(CDC& dc) {
  WhiteWindow::paint(dc);
  ink_.DrawTanks(&dc);
}

// ---- what people do -----------------------------------------------------------------------------------------

BOOL CInkReorderDlg::PreTranslateMessage(MSG* message) {
  // An open list needs Enter, Escape and the like for itself, so none is held back here.
  if (countries_.SendMessage(CB_GETDROPPEDSTATE)) return CentreDialog::PreTranslateMessage(message);
  const WPARAM key = message->message == WM_KEYDOWN ? message->wParam : 0;
  if (key == VK_RETURN && GetFocus() == GetDlgItem(IDC_ORDER_ONLINE)) {
    // The focus leaves the link first. A held Enter repeats WM_KEYDOWN, and would order again if
    // the link still had the focus.
    badge_.SetFocus();
    OnOrder();
  } else if (key == VK_RETURN && GetFocus() == GetDlgItem(IDC_REORDER_CLOSE)) {
    OnCancel();
  }
  // These keys are swallowed even when neither branch above has acted, so the dialog's usual
  // handling of Enter and Escape never sees them.
  return key == VK_SPACE || key == VK_RETURN || key == VK_ESCAPE ||
         CentreDialog::PreTranslateMessage(message);
}

void CInkReorderDlg::OnCountry() {
  const int row = countries_.GetCurSel();
  // GetCurSel answers -1 when no row is chosen, which must not become an index.
  if (row >= 0) phones_.WriteMyLocaleKey(phones_.m_strLocaleList[static_cast<size_t>(row)]);
}

void CInkReorderDlg::order(CGUIUrlLink& link) {
  link.FollowLink(getOption("IDO_SUPPLIES_SUBURL"), &centre.ink, centre.serialNumber(), TRUE);
}

void CInkReorderDlg::OnOrder() {
  storeBadge();
  order(link(IDC_ORDER_ONLINE));
}

void CInkReorderDlg::OrderOnline() {
  // Without a window there is no link control to use, so a temporary one follows the address. For
  // the same reason the badge is not stored here.
  CGUIUrlLink link;
  order(link);
  centre.ShutDown(kInkReorder);
}

void CInkReorderDlg::storeBadge() {
  CString badge;
  badge_.GetWindowText(badge);
  centre.WriteRegValueToModel(getOption("IDO_KEY_NAME_UNITBADGE"), badge);
}

void CInkReorderDlg::OnCancel() {
  storeBadge();
  close();
}

}  // namespace kiv
