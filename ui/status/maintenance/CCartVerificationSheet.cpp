/*
 * Takes newly inserted cartridges over into the centre's records and leads on to their alignment
 * where that is due. The cartridge page works on a corrected copy of the centre's ink record;
 * Continue writes the copy back, then has the host install it and reset the change counts. The
 * sheet remembers in known_ which places were flagged as changed, so that on leaving it can tell a
 * cartridge put in meanwhile from one already dealt with.
 */
#include "ui/status/maintenance/CCartVerificationSheet.h"

#include <utility>

#include "ui/status/centre/Cartridges.h"
#include "ui/status/dialogs/CCartMessageDlg.h"
#include "ui/status/maintenance/printing.h"
#include "ui/status/resources/maintenance.h"
#include "ui/status/resources/pages.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CartridgesPage, CPropertyPage)
  ON_BN_CLICKED(IDOK, &CartridgesPage::OnContinue)
  ON_BN_CLICKED(IDCANCEL, &CartridgesPage::OnLeave)
END_MESSAGE_MAP()

CartridgesPage::CartridgesPage() : WizardPage(IDD_CARTRIDGES) {}

INKINFO CartridgesPage::accepted() const {
  INKINFO ink = centre().ink;
  correctCartridges(ink);
  return ink;
}

static int countCartridges(const INKINFO& ink) {
  return ink.InkStyle == INKINFO::kOneCartridge ? 1 : 2;
}

BOOL CartridgesPage::OnInitDialog() {
  setLabel(IDC_CARTRIDGES_ADVICE, IDS_CARTRIDGES_ADVICE);
  showCartridges();
  return WizardPage::OnInitDialog();
}

void CartridgesPage::showCartridges() {
  // The sheet can pass on new records before this page has a window; OnInitDialog fills it in
  // then.
  if (!m_hWnd) return;
  const INKINFO ink = accepted();
  auto show = [&](int picture, int name, DWORD id, int place) {
    if (std::exchange(shown_.at(static_cast<size_t>(place)), id) == id) return;
    const CartridgeLook look = getCartridgeLook(id, place);
    setPicture(picture, look.picture);
    setLabel(name, look.name, true).SetTextAlignmentFlags(DT_CENTER);
    for (int control : {picture, name}) RedrawUnder(*GetDlgItem(control));
  };
  show(IDC_CARTRIDGE_PICTURE_1, IDC_CARTRIDGE_NAME_1, ink.iLogCartID1, 0);
  if (countCartridges(ink) > 1) show(IDC_CARTRIDGE_PICTURE_2, IDC_CARTRIDGE_NAME_2, ink.iLogCartID2, 1);
}

void CartridgesPage::showThatThereIsAnother() {
  setLabel(IDC_CARTRIDGES_ADVICE, IDS_ANOTHER_CARTRIDGE);
  RedrawUnder(*GetDlgItem(IDC_CARTRIDGES_ADVICE));
}

void CartridgesPage::OnContinue() {
  CTSATabDlg& centre = this->centre();
  INKINFO ink = accepted();
  auto isWrong = [](DWORD id, int place) { return getCartridgeLook(id, place).name == IDS_WRONG_CARTRIDGE; };
  if (isWrong(ink.iLogCartID1, 0) || (countCartridges(ink) > 1 && isWrong(ink.iLogCartID2, 1))) {
    centre.run(std::make_unique<CCartMessageDlg>(centre));
    return;
  }
  centre.CartChangePathDetermination();
  // Read before the records are replaced and the host is asked, so the way onward rests on what
  // was found here.
  const bool aligns =
      centre.m_bPromptNewCart1 || centre.m_bPromptNewCart2 || centre.m_bPromptInstallAlignment;
  centre.ink = ink;
  // False can also mean that the window has gone, so nothing of the page may be touched after it.
  if (!hasSucceeded(*this, centre.DoCallback(CBInstallCarts, &ink)) ||
      !hasSucceeded(*this, centre.DoCallback(CBResetChangeCount, &ink)))
    return;
  static_cast<CCartVerificationSheet&>(wizard()).noteChanges();
  if (aligns)
    wizard().ShowPageNumber(CCartVerificationSheet::kAlign);
  else
    OnLeave();
}

// ---- the wizard ---------------------------------------------------------------------------------------------

CCartVerificationSheet::CCartVerificationSheet(CTSATabDlg& centre, int style, int firstStep)
    : CentreWizard(kCartridges, centre, style == kChange ? centre.title() : getText(IDS_CARTRIDGES_TITLE)),
      known_(getChanges()) {
  AddPage(&cartridges_);
  AddPage(&alignment_);
  constexpr int kFirstOfAlignment = 6;
  if (firstStep >= kFirstOfAlignment) ShowPageNumber(kAlign);
}

void CCartVerificationSheet::showRecords() {
  const Changes now = getChanges();
  // A flag that has been cleared is forgotten here, so the next change in that place counts as
  // new.
  for (size_t i = 0; i < now.size(); ++i) known_[i] = known_[i] && now[i];
  cartridges_.showCartridges();
}

void CCartVerificationSheet::leave() {
  // With known_ at {false, false} and {false, true} now, 1 <= 0 fails and the cartridges are shown
  // again. known_ has taken the new flags by then, so a second call with the same records closes.
  const auto [first, second] = std::exchange(known_, getChanges());
  if (known_[0] <= first && known_[1] <= second) return CentreWizard::leave();
  ShowPageNumber(kShowCartridges);
  cartridges_.showThatThereIsAnother();
}

}  // namespace kiv
