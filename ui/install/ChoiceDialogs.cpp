/*
 * Five steps of one shape: prepare() runs the base class first, sets the texts and checks a preset
 * button, and OnContinue() turns the state of the buttons into the code given to end(). That code
 * is the whole outcome of the step. Pressing Continue at once therefore returns the preset choice.
 */
#include "ui/install/ChoiceDialogs.h"

namespace kiv {

void CRadioChoiceDlg::prepare() {
  CInstallDialog::prepare();
  setTitle(IDS_WHAT_TITLE, IDS_WHAT_SUBTITLE);
  setText(IDC_WHOLE_PRODUCT, IDS_WHOLE_PRODUCT);
  setText(IDC_PRINTER_ALONE, IDS_PRINTER_ALONE);
  CheckDlgButton(IDC_WHOLE_PRODUCT, BST_CHECKED);
  const bool hasChoice = !installation->product.CompareSetting("IDO_INS_MULTIPLE_INSTALLS", 0);
  setLabel(IDC_HEADING, hasChoice ? IDS_WHAT_HEADING : IDS_WHAT_NO_CHOICE, true);
  // The hidden button for the whole product stays checked, so OnContinue() still ends with
  // kInstallAll.
  if (!hasChoice) hide({IDC_WHOLE_PRODUCT, IDC_PRINTER_ALONE});
}

void CRadioChoiceDlg::OnContinue() {
  end(isChecked(IDC_WHOLE_PRODUCT) ? dialog::kInstallAll : dialog::kInstallPrinter);
}

void CChoiceDlg::prepare() {
  CInstallDialog::prepare();
  setTitle(IDS_CHOICE_TITLE, IDS_CHOICE_SUBTITLE);
  setLabel(IDC_HEADING, IDS_CHOICE_HEADING, true);
  setText(IDC_FIRST_CHOICE, IDS_FIRST_CHOICE);
  setText(IDC_SECOND_CHOICE, IDS_SECOND_CHOICE);
  CheckDlgButton(IDC_FIRST_CHOICE, BST_CHECKED);
  enable(IDC_CANCEL, false);
}

// With neither button checked, nothing happens and the dialog stays open.
void CChoiceDlg::OnContinue() {
  if (isChecked(IDC_FIRST_CHOICE))
    end(1);
  else if (isChecked(IDC_SECOND_CHOICE))
    end(0);
}

void COptionChoiceDlg::prepare() {
  CInstallDialog::prepare();
  // The setting changes texts and adds a note; the codes that OnContinue() returns are the same
  // for both kinds of product.
  const bool isOem = installation->product.CompareSetting("IDO_AIO_VORNOEM", 1);
  setTitle(IDS_OPTION_TITLE);
  setLabel(IDC_HEADING, IDS_OPTION_HEADING, true);
  setText(IDC_USUAL_OPTION, IDS_USUAL_OPTION);
  setLabel(IDC_USUAL_TEXT, isOem ? IDS_USUAL_TEXT_OEM : IDS_USUAL_TEXT);
  setText(IDC_OTHER_OPTION, isOem ? IDS_OTHER_OPTION_OEM : IDS_OTHER_OPTION);
  setLabel(IDC_OTHER_TEXT, isOem ? IDS_OTHER_TEXT_OEM : IDS_OTHER_TEXT);
  if (isOem) setLabel(IDC_OPTION_NOTE, IDS_OPTION_NOTE);
  CheckDlgButton(IDC_USUAL_OPTION, BST_CHECKED);
}

void COptionChoiceDlg::OnContinue() {
  end(isChecked(IDC_OTHER_OPTION) ? dialog::kOptionChanged : dialog::kOptionUnchanged);
}

void CPrinterSharingDlg::prepare() {
  CInstallDialog::prepare();
  setTitle(IDS_SHARING_TITLE);
  setLabel(IDC_HEADING, IDS_SHARING_HEADING, true);
  setText(IDC_SHARE_YES, IDS_SHARE_YES);
  setText(IDC_SHARE_NO, IDS_SHARE_NO);
  // The preset is No, so whoever just continues shares nothing.
  CheckDlgButton(IDC_SHARE_NO, BST_CHECKED);
  addBackButton();
  enable(IDC_BACK, false);  // the first step
}

void CPrinterSharingDlg::OnContinue() {
  end(isChecked(IDC_SHARE_YES) ? dialog::kShare : dialog::kDoNotShare);
}

void CPeerSupportDlg::prepare() {
  CInstallDialog::prepare();
  setTitle(IDS_SUPPORT_TITLE);
  setLabel(IDC_HEADING, IDS_SUPPORT_HEADING, true);
  setText(IDC_OPEN_FIREWALL, IDS_OPEN_FIREWALL);
  setLabel(IDC_FIREWALL_BLOCKS, IDS_FIREWALL_BLOCKS);
  setLabel(IDC_FIREWALL_LATER, IDS_FIREWALL_LATER);
  // Here the preset is yes: the user must clear the box to get kPeerDeclined.
  CheckDlgButton(IDC_OPEN_FIREWALL, BST_CHECKED);
  addBackButton();
}

void CPeerSupportDlg::OnContinue() {
  end(isChecked(IDC_OPEN_FIREWALL) ? dialog::kPeerAllowed : dialog::kPeerDeclined);
}

}  // namespace kiv
