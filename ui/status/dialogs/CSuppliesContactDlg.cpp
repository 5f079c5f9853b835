/*
 * Offers a web shop, resellers and a page of telephone numbers as links, each with its own
 * handler. OnInitDialog sets up every control first and then hides those that the product's
 * options rule out, so the handlers need no check of their own.
 */
#include "ui/status/dialogs/CSuppliesContactDlg.h"

#include "ui/status/resources/dialogs.h"
#include "ui/status/resources/help.h"
#include "ui/util/services/Help.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CSuppliesContactDlg, CentreDialog)
  ON_BN_CLICKED(IDC_SUPPLIES_CLOSE, &CSuppliesContactDlg::OnClosed)
  ON_BN_CLICKED(IDC_SUPPLIES_HELP, &CSuppliesContactDlg::OnHelp)
  ON_WM_HELPINFO()
  ON_BN_CLICKED(IDC_SHOP, &CSuppliesContactDlg::OnShop)
  ON_BN_CLICKED(IDC_RESELLERS, &CSuppliesContactDlg::OnResellers)
  ON_BN_CLICKED(IDC_PHONE_NUMBERS, &CSuppliesContactDlg::OnPhoneNumbers)
END_MESSAGE_MAP()

CSuppliesContactDlg::CSuppliesContactDlg(CTSATabDlg& centre) : WhiteWindow(IDD_SUPPLIES, kSupplies, centre) {}

BOOL CSuppliesContactDlg::OnInitDialog() {
  const BOOL result = WhiteWindow::OnInitDialog();
  SetWindowText(getText(IDS_SUPPLIES_TITLE));
  setPicture(IDC_SUPPLIES_PICTURE, IDB_SUPPLIES);
  setLabel(IDC_SUPPLIES_HEADING, IDS_SUPPLIES_HEADING, true).SetSize(getSize(IDS_TITLE_SIZE));
  setLabel(IDC_SUPPLIES_TEXT, IDS_SUPPLIES_TEXT, true);
  setLabel(IDC_SHOP_CAPTION, IDS_SHOP_CAPTION, true);
  setLabel(IDC_PHONE_CAPTION, IDS_PHONE_CAPTION, true);
  setLabel(IDC_SUPPLIES_HINT, IDS_SUPPLIES_HINT);
  constexpr int kBesidePicture = 40;
  setLink(IDC_SHOP, IDS_SHOP, IDB_WEB, kBesidePicture);
  setLink(IDC_RESELLERS, IDS_RESELLERS, IDB_WEB, kBesidePicture);
  setLink(IDC_PHONE_NUMBERS, IDS_PHONE_NUMBERS, IDB_PHONE, kBesidePicture);
  setButton(IDC_SUPPLIES_CLOSE, IDS_OK);
  setButton(IDC_SUPPLIES_HELP, IDS_SUPPLIES_HELP);

  // The options work in opposite senses: the first two hide their controls when they are exactly
  // "1", the third hides its own when it is not set.
  if (getOption("IDO_SUPPLIES_URL_OVERRIDE") == "1") hide({IDC_SHOP, IDC_SHOP_CAPTION});
  if (getOption("IDO_RESELLER_URL_OVERRIDE") == "1") hide({IDC_RESELLERS});
  if (!isOption("IDO_CONTACT_SUPPLIES_NUMBERS_BUTTON")) hide({IDC_PHONE_NUMBERS, IDC_PHONE_CAPTION});
  comeToFront(*this);
  return result;
}

void CSuppliesContactDlg::hide(std::initializer_list<int> controls) {
  for (int control : controls) GetDlgItem(control)->ShowWindow(SW_HIDE);
}

BOOL CSuppliesContactDlg::PreTranslateMessage(MSG* message) {
  // wParam means a key only in keyboard messages; elsewhere 27 may be, say, the number of a timer.
  // The range holds WM_CHAR too, where Escape is also 27, so that is swallowed as well.
  const bool isKey = message->message >= WM_KEYFIRST && message->message <= WM_KEYLAST;
  return (isKey && message->wParam == VK_ESCAPE) || WhiteWindow::PreTranslateMessage(message);
}

void CSuppliesContactDlg::OnHelp() {
  // The part after ">" names the window of the help file in which WinHelp shows the topic.
  ZunoWinHelp(::GetParent(m_hWnd), getHelpFile() + ">status", HELP_CONTEXT, IDH_SUPPLIES,
              centre.serialNumber());
}

void CSuppliesContactDlg::OnShop() {
  link(IDC_SHOP).FollowLink(getOption("IDO_SUPPLIES_SUBURL"), &centre.ink, centre.serialNumber(), FALSE);
}

void CSuppliesContactDlg::OnResellers() {
  link(IDC_RESELLERS).FollowLink(getOption("IDO_RESELLER_SUBURL"), centre.serialNumber(), FALSE);
}

void CSuppliesContactDlg::OnPhoneNumbers() {
  // The numbers come from a page in the program's own folder, unlike the other two links, whose
  // addresses are built from options.
  link(IDC_PHONE_NUMBERS).GotoURLManually(getOwnFolder() + "vrkasply.htm", SW_SHOW);
}

}  // namespace kiv
