#include "ui/status/wizard/pages/AlignmentStep.h"

#include "ui/status/resources/installation.h"
#include "ui/status/resources/pages.h"

namespace kiv {

/// Who takes part in the counting of use is asked for it on a later page, so nobody leaves from here: the button leads
/// back.
static bool hasNoExit() {
  return isOption("IDO_ZUNO_GUI_SUPPORTED");
}

BOOL AlignmentStep::OnInitDialog() {
  const BOOL result = InstallPage::OnInitDialog();
  if (hasNoExit()) {
    hide({IDC_BACK});
    setPageButton(IDC_EXIT, IDS_BACK);
  } else if (mustStay()) {
    setButton(IDC_EXIT, IDS_COMMON_CLOSE, IDB_EXIT_OFF, IDB_EXIT_OFF).EnableWindow(FALSE);
  }
  return result;
}

bool AlignmentStep::mustStay() const {
  return wizard().hasPrograms && !wizard().skipDialog && isOption("IDO_BUNDLED_APPS");
}

void AlignmentStep::OnContinue() {
  if (send()) wizard().goOn();
}

void AlignmentStep::OnExit() {
  hasNoExit() ? OnBack() : InstallPage::OnExit();
}

CInstallBackendPage2::CInstallBackendPage2() : AlignmentStep(IDD_ALIGN_LATER) {}
CInstallBackendCartPage2::CInstallBackendCartPage2() : AlignmentStep(IDD_ALIGN_NOTHING) {}
CInstallBackendAutoAlignPage2::CInstallBackendAutoAlignPage2() : AlignmentStep(IDD_ALIGN_BY_ITSELF) {}

}  // namespace kiv
