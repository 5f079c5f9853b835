/*
 * Runs a wizard of two pages, a question and a thank-you, whose sheet does the storing. takePart
 * stores a yes and turns to the second page. leave stores a no when called on the first page, and
 * then runs the reminder window before the sheet closes.
 */
#include "ui/status/dialogs/CZunoWizardSheet.h"

#include "ui/status/dialogs/CZunoReminderDlg.h"
#include "ui/status/dialogs/ZunoHelp.h"
#include "ui/status/resources/dialogs.h"
#include "ui/util/services/CDataRetriever.h"

namespace kiv {

// ---- pages --------------------------------------------------------------------------------------------------

BEGIN_MESSAGE_MAP(ZunoPage, CPropertyPage)
  ON_BN_CLICKED(IDC_WELCOME_HELP, &ZunoPage::OnHelp)
  ON_BN_CLICKED(IDC_THANKS_HELP, &ZunoPage::OnHelp)
  ON_WM_HELPINFO()
END_MESSAGE_MAP()

void ZunoPage::prepare(int heading, UINT text, int help) {
  // Both pages use the same control numbers for banner and product, so only those of heading and
  // help button are passed in. The help button shows a picture and therefore gets an empty text.
  setPicture(IDC_BANNER, IDB_ZUNO_BANNER, CTransStaticBmp::TopLeft);
  setPicture(IDC_PRODUCT, IDB_PRODUCT, CTransStaticBmp::TopLeft);
  setLabel(heading, text, true).SetSize(getSize(IDS_HEADING_SIZE));
  setButton(help, CString(), IDB_HELP, IDB_HELP_DOWN);
}

void ZunoPage::OnHelp() {
  showZunoHelp(centre());
}

BEGIN_MESSAGE_MAP(CZunoWelcomePage, ZunoPage)
  ON_BN_CLICKED(IDC_TAKE_PART, &CZunoWelcomePage::OnYes)
  ON_BN_CLICKED(IDC_DECLINE, &CZunoWelcomePage::OnLeave)
END_MESSAGE_MAP()

CZunoWelcomePage::CZunoWelcomePage() : ZunoPage(IDD_ZUNO_WELCOME) {}

BOOL CZunoWelcomePage::OnInitDialog() {
  const BOOL result = ZunoPage::OnInitDialog();
  prepare(IDC_WELCOME_HEADING, IDS_WELCOME_HEADING, IDC_WELCOME_HELP);
  setLabel(IDC_WELCOME_TEXT, IDS_WELCOME_TEXT).SetSize(getSize(IDS_TEXT_SIZE));
  setLabel(IDC_WELCOME_PRIVACY, IDS_WELCOME_PRIVACY);
  setLabel(IDC_WELCOME_QUESTION, IDS_WELCOME_QUESTION, true);
  setButton(IDC_TAKE_PART, IDS_TAKE_PART);
  setButton(IDC_DECLINE, IDS_CANCEL);
  return result;
}

void CZunoWelcomePage::OnYes() {
  // The cast relies on this page being added to a CZunoWizardSheet, as that class's constructor
  // does; in another wizard it would be wrong.
  static_cast<CZunoWizardSheet&>(wizard()).takePart();
}

BEGIN_MESSAGE_MAP(CZunoThankYouPage, ZunoPage)
  ON_BN_CLICKED(IDC_ZUNO_CLOSE, &CZunoThankYouPage::OnLeave)
END_MESSAGE_MAP()

CZunoThankYouPage::CZunoThankYouPage() : ZunoPage(IDD_ZUNO_THANKS) {}

BOOL CZunoThankYouPage::OnInitDialog() {
  const BOOL result = ZunoPage::OnInitDialog();
  prepare(IDC_THANKS_HEADING, IDS_THANKS_HEADING, IDC_THANKS_HELP);
  setLabel(IDC_THANKS_TEXT, IDS_THANKS_TEXT);
  setLabel(IDC_THANKS_CHANGE, IDS_THANKS_CHANGE);
  setButton(IDC_ZUNO_CLOSE, IDS_READ);
  return result;
}

// ---- the wizard ---------------------------------------------------------------------------------------------

CZunoWizardSheet::CZunoWizardSheet(CTSATabDlg& centre, Page first)
    : CentreWizard(kParticipationWizard, centre, getText(IDS_ZUNO_TITLE)) {
  // The order of adding must agree with the values of Page, which ShowPageNumber and
  // GetCurrentPage use as page numbers.
  AddPage(&welcome_);
  AddPage(&thankYou_);
  ShowPageNumber(first);
}

void CZunoWizardSheet::takePart() {
  CDataRetriever().SetParticipationLevel(1);
  // This is the date that CZunoReminderDlg stores; once the customer takes part, no reminder
  // should count from it.
  centre.DeleteRegValue(getOption("IDO_ZUNOINSTALLTIME_KEYNAME"), centre.printer());
  ShowPageNumber(kThankYou);
}

void CZunoWizardSheet::leave() {
  // On the second page the yes is already stored, and going on would overwrite it with a no.
  if (GetCurrentPage() == kThankYou) return CentreWizard::leave();
  CDataRetriever().SetParticipationLevel(0);
  centre.DoCallback(CBCloseSession);
  // The no is stored before the reminder opens, so it holds whatever is answered there. The sheet
  // closes only if run answers true.
  if (centre.run(std::make_unique<CZunoReminderDlg>(centre, CZunoReminderDlg::kPrinterName))) close();
}

}  // namespace kiv
