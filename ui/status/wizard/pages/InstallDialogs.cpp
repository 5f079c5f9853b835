/*
 * Shows a note without buttons to answer while a program is installed, and asks or tells people
 * about faxes and discs. The note is a modeless window that its caller keeps alive; the other
 * dialogs are run by the centre and give back an answer.
 */
#include "ui/status/wizard/pages/InstallDialogs.h"

#include "ui/status/resources/installation.h"

namespace kiv {

bool CInstallApp::show(int program, CTSATabDlg& centre) {
  // The program's number is the index here, so a further program needs its text at the matching
  // place.
  constexpr UINT kTexts[] = {IDS_INSTALL_APP0, IDS_INSTALL_APP1, IDS_INSTALL_APP2,
                             IDS_INSTALL_APP3, IDS_INSTALL_APP4, IDS_INSTALL_APP5};
  if (!Create(IDD_INSTALL_APP)) return false;
  CString option;
  // Program 3 gives "IDO_PRELOAD_KEY_PROGRAM3PROGRESSSTRING". That is the name of an option, and
  // its value is the key to look up.
  option.Format("IDO_PRELOAD_KEY_PROGRAM%dPROGRESSSTRING", program);
  const CString own = centre.GetPreloadCustomValue(getOption("IDO_SECTIONNAME"), getOption(option));
  const bool isOwn = !own.IsEmpty() && own != getOption("IDO_DEFAULTSTRING") && own != "0";
  SetDlgItemText(IDC_INSTALL_TEXT, isOwn ? own : getText(kTexts[program]));
  ShowWindow(SW_SHOW);
  // Paints at once. Otherwise the note could stay blank while the caller is busy and handles no
  // messages.
  UpdateWindow();
  return true;
}

// ---- faxes --------------------------------------------------------------------------------------------------

BEGIN_MESSAGE_MAP(CFaxConfirmation, CentreDialog)
  ON_BN_CLICKED(IDC_CONTINUE, &CFaxConfirmation::OnContinue)
END_MESSAGE_MAP()

CFaxConfirmation::CFaxConfirmation(CTSATabDlg& centre)
    : CentreDialog(IDD_FAX_CONFIRMATION, kInstallDialog, centre) {}

int CFaxConfirmation::Ask(CTSATabDlg& centre) {
  INT_PTR answer = 0;
  // The answer counts only if the dialog ran to its end; when run() fails, the result is 0
  // whatever the answer holds.
  return centre.run(std::make_unique<CFaxConfirmation>(centre), &answer) && answer == IDOK;
}

FaxErrorDlg::FaxErrorDlg(CTSATabDlg& centre, DWORD type)
    : CentreDialog(IDD_FAX_ERROR, kInstallDialog, centre), type_(type) {}

BOOL FaxErrorDlg::OnInitDialog() {
  // Types 1 and 2 have texts of their own; any other number, 0 included, gets the general one.
  SetDlgItemText(IDC_INSTALL_TEXT, getText(type_ == 1   ? IDS_FAX_ERROR_1
                                           : type_ == 2 ? IDS_FAX_ERROR_2
                                                        : IDS_FAX_ERROR));
  return CentreDialog::OnInitDialog();
}

// ---- discs --------------------------------------------------------------------------------------------------

BEGIN_MESSAGE_MAP(CDConfirmation, CentreDialog)
  ON_BN_CLICKED(IDC_DISC_IS_IN, &CDConfirmation::OnDisc)
END_MESSAGE_MAP()

CDConfirmation::CDConfirmation(CTSATabDlg& centre)
    : CentreDialog(IDD_CD_CONFIRMATION, kInstallDialog, centre) {}

}  // namespace kiv
