#include "ui/status/wizard/pages/InstallPages.h"

#include "framework/base/Exception.h"
#include "ui/status/dialogs/CZunoReminderDlg.h"
#include "ui/status/resources/installation.h"
#include "ui/status/wizard/WizardEnd.h"
#include "ui/util/dialogs/JobWindowSettings.h"
#include "ui/util/registry/CRegistry.h"
#include "ui/util/services/CDataRetriever.h"

namespace kiv {

// ---- the first one ------------------------------------------------------------------------------------------------

CInstallBackendPage1::CInstallBackendPage1() : InstallPage(IDD_INSTALL_START, kPrinter) {}

BOOL CInstallBackendPage1::OnInitDialog() {
  SetJobStatusDefaults(centre());
  return InstallPage::OnInitDialog();
}

/// Not everybody may write them.
void CInstallBackendPage1::SetJobStatusDefaults(CTSATabDlg& centre) {
  guard([&] {
    try {
      JobWindowSettings::read(centre.printer());
    } catch (CRegistryException* refusal) {
      refusal->Delete();
    }
  });
}

// ---- support and registration ---------------------------------------------------------------------------------------

CInstallBackendPage4::CInstallBackendPage4() : InstallPage(IDD_INSTALL_SUPPORT, kSupport) {}

BOOL CInstallBackendPage4::OnInitDialog() {
  const BOOL result = InstallPage::OnInitDialog();
  setRegistrationLink();
  return result;
}

BOOL CInstallBackendPage4::OnSetActive() {
  centre().isSecondInstallationStep = false;
  return InstallPage::OnSetActive();
}

BEGIN_MESSAGE_MAP(CInstallBackendPage5Connect, InstallPage)
  ON_BN_CLICKED(IDC_TAKE_PART, &CInstallBackendPage5Connect::OnTakePart)
  ON_BN_CLICKED(IDC_DECLINE, &CInstallBackendPage5Connect::OnDecline)
END_MESSAGE_MAP()

CInstallBackendPage5Connect::CInstallBackendPage5Connect()
    : InstallPage(IDD_INSTALL_CONNECT, kRegistration) {}

BOOL CInstallBackendPage5Connect::OnInitDialog() {
  const BOOL result = InstallPage::OnInitDialog();
  setRegistrationLink();
  setPageButton(IDC_TAKE_PART, IDS_TAKE_PART);
  setPageButton(IDC_DECLINE, IDS_DECLINE);
  return result;
}

void CInstallBackendPage5Connect::OnTakePart() {
  CDataRetriever().SetParticipationLevel(1);
  wizard().ShowPageNumber(wizard().getLastPage());
}

void CInstallBackendPage5Connect::OnDecline() {
  CDataRetriever().SetParticipationLevel(0);
  InstallWizard& wizard = this->wizard();
  if (wizard.centre.run(std::make_unique<CZunoReminderDlg>(wizard.centre)))
    wizard.ShowPageNumber(wizard.getLastPage());
}

CInstallBackendPage5::CInstallBackendPage5() : InstallPage(IDD_INSTALL_REGISTRATION, kRegistration) {}

BOOL CInstallBackendPage5::OnInitDialog() {
  const BOOL result = InstallPage::OnInitDialog();
  setRegistrationLink();
  setPageButton(IDC_BACK, IDS_NOT_NOW);
  return result;
}

CAreYouSure::CAreYouSure() : InstallPage(IDD_ARE_YOU_SURE, kRegistration) {}

void CAreYouSure::OnContinue() {
  wizard().exit({.placesIcon = true, .launchesApp = !wizard().registrationWizard, .isLastPage = true});
}

// ---- the end --------------------------------------------------------------------------------------------------------

BOOL EndPage::OnInitDialog() {
  const BOOL result = InstallPage::OnInitDialog();
  if (const CString names = wizard().getMissingPrograms(); !names.IsEmpty()) {
    CString text;
    text.Format(getText(IDS_MISSING_PROGRAMS), names.GetString());
    setLabel(IDC_INSTALL_TITLE, IDS_WITHOUT_PROGRAMS, true);
    setLabel(IDC_END_TEXT, text);
  }
  return result;
}

CInstallBackendPage3::CInstallBackendPage3() : EndPage(IDD_INSTALL_END) {}

BOOL CInstallBackendPage3::OnInitDialog() {
  CheckDlgButton(IDC_PLACE_ICON, BST_CHECKED);
  CheckDlgButton(IDC_START_PROGRAM, BST_CHECKED);
  const BOOL result = EndPage::OnInitDialog();
  if (wizard().registrationWizard) hide({IDC_PLACE_ICON, IDC_START_PROGRAM});
  return result;
}

void CInstallBackendPage3::OnContinue() {
  const bool registrationWizard = wizard().registrationWizard;
  wizard().exit({.placesIcon = registrationWizard || IsDlgButtonChecked(IDC_PLACE_ICON) == BST_CHECKED,
                 .launchesApp = !registrationWizard && IsDlgButtonChecked(IDC_START_PROGRAM) == BST_CHECKED,
                 .isLastPage = true});
}

CInstallBackendCongratsPage::CInstallBackendCongratsPage() : EndPage(IDD_CONGRATULATIONS) {}

void CInstallBackendCongratsPage::OnContinue() {
  wizard().exit({.placesIcon = false, .launchesApp = false, .isLastPage = true});
}

}  // namespace kiv
