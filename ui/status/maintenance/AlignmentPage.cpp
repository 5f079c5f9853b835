/*
 * Lets the user print a test pattern and type the number of the best line, which then goes to the
 * host. The page checks the number, puts it into a copy of the centre's alignment values and sends
 * that copy. The sheet closes only if the host accepts it.
 */
#include "ui/status/maintenance/AlignmentPage.h"

#include "ui/status/maintenance/printing.h"
#include "ui/status/resources/maintenance.h"
#include "ui/util/controls/CGUIInkDisplay.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {
namespace {

constexpr int kHighest = 30;

/// The printer keeps a value for each kind of cartridge that it has been aligned with.
DWORD& valueFor(const INKINFO& ink, ALIGNINFO& align) {
  // The kinds are tested in turn, so KCM goes before the alternate colours, and iAlign1 is what
  // remains. The result refers into the caller's structure, so assigning to it changes that one
  // field.
  CGUIInkDisplay cartridges;
  cartridges.SetInkInfo(&ink, nullptr);
  constexpr auto kLogical = CGUIInkDisplay::kLogical;
  if (cartridges.AreAnyKCM(kLogical)) return align.iAlign7;
  const bool isAlternate = cartridges.IsItALTCMY(kLogical, CGUIInkDisplay::kCartridge1) ||
                           cartridges.IsItALTCMY(kLogical, CGUIInkDisplay::kCartridge2);
  return isAlternate ? align.iAlign12 : align.iAlign1;
}

}  // namespace

BEGIN_MESSAGE_MAP(AlignmentPage, CPropertyPage)
  ON_BN_CLICKED(IDOK, &AlignmentPage::OnPrint)
  ON_BN_CLICKED(IDC_ALIGN, &AlignmentPage::OnAlign)
  ON_BN_CLICKED(IDCANCEL, &AlignmentPage::OnLeave)
END_MESSAGE_MAP()

AlignmentPage::AlignmentPage() : WizardPage(IDD_ALIGNMENT) {}

BOOL AlignmentPage::OnInitDialog() {
  constexpr WPARAM kDigits = 2;
  // Two digits still allow 31 to 99, so OnAlign() has to check the range as well.
  SendDlgItemMessage(IDC_ALIGNMENT_VALUE, EM_LIMITTEXT, kDigits);
  return WizardPage::OnInitDialog();
}

void AlignmentPage::OnPrint() {
  printFile(centre(), *this, "vrkaalgn.out");
}

void AlignmentPage::OnAlign() {
  CString number;
  GetDlgItemText(IDC_ALIGNMENT_VALUE, number);
  const int value = std::atoi(number);
  // An empty field needs its own test, because atoi makes 0 of it, which would pass as a valid
  // number.
  if (number.IsEmpty() || value > kHighest) {
    GetDlgItem(IDC_ALIGNMENT_VALUE)->SetFocus();
    QnlMessageBox(*this, getText(IDS_ALIGNMENT_RANGE), getText(IDS_ALIGNMENT_TITLE), MB_ICONEXCLAMATION);
    return;
  }
  // A copy, so the other values go back to the host as they were and the centre's own are not
  // changed here.
  ALIGNINFO align = centre().align;
  valueFor(centre().ink, align) = static_cast<DWORD>(value);
  // After a failure the page stays open with the number in place, so the user can try again.
  if (hasSucceeded(*this, centre().DoCallback(CBSendAlignment, &align))) OnLeave();
}

// ---- the wizard ---------------------------------------------------------------------------------------------

CAlignWizardSheet::CAlignWizardSheet(CTSATabDlg& centre)
    : CentreWizard(kAlignment, centre, getText(IDS_ALIGNMENT_TITLE)) {
  // The sheet keeps only a pointer to the page, which is a member and so lives as long as the
  // sheet.
  AddPage(&page_);
}

}  // namespace kiv
