#include "ui/status/maintenance/CCleanAndTestCartSheet.h"

#include "ui/status/maintenance/printing.h"
#include "ui/status/resources/maintenance.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CleaningPage, CPropertyPage)
  ON_BN_CLICKED(IDOK, &CleaningPage::OnClean)
  ON_BN_CLICKED(IDC_TEST_PAGE, &CleaningPage::OnTest)
  ON_BN_CLICKED(IDCANCEL, &CleaningPage::OnLeave)
END_MESSAGE_MAP()

CleaningPage::CleaningPage() : WizardPage(IDD_CLEANING) {}

void CleaningPage::OnClean() {
  // ESC @ C L N, a form feed, and the mark at the end of every document.
  constexpr BYTE kClean[] = {0x1B, 0x40, 0x43, 0x4C, 0x4E, 0x0C, 0x1B, 0x2A, 0x82, 0, 0, 0, 0, 0xAC};
  sendCommand(centre(), *this, kClean);
}

void CleaningPage::OnTest() {
  printFile(centre(), *this, "vrkacln.out");
}

CCleanAndTestCartSheet::CCleanAndTestCartSheet(CTSATabDlg& centre)
    : CentreWizard(kCleaning, centre, getText(IDS_CLEANING_TITLE)) {
  AddPage(&page_);
}

}  // namespace kiv
