/*
 * Fills each question dialog with its texts before people see it. The answers come from the
 * handlers: end(0) for cancel, and 1 for consent.
 */
#include "ui/install/QuestionDialogs.h"

#include "ui/util/links/CMemDC.h"

namespace kiv {

void COkCancelDlg::prepare() {
  SetWindowText(getText(IDS_OK_CANCEL_CAPTION));
  setText(IDC_QUESTION, IDS_OK_CANCEL_QUESTION);
  setText(IDC_QUESTION_DETAILS, IDS_OK_CANCEL_DETAILS);
}

// No shares the handler of Cancel, so both end the dialog with 0.
BEGIN_MESSAGE_MAP(CYesNoDlg, FrontDialog)
  ON_BN_CLICKED(IDYES, &CYesNoDlg::OnYes)
  ON_BN_CLICKED(IDNO, &CYesNoDlg::OnCancel)
END_MESSAGE_MAP()

void CYesNoDlg::prepare() {
  SetWindowText(getText(IDS_REMOVAL));
  setText(IDC_YES_NO_QUESTION, IDS_YES_NO_QUESTION);
  setText(IDC_YES_NO_DETAILS, IDS_YES_NO_DETAILS);
}

void CPlainChoiceDlg::prepare() {
  SetWindowText(getText(IDS_REMOVAL));
  setText(IDC_SUBTITLE, IDS_PLAIN_CHOICE);
  setText(IDC_HEADING, IDS_CHOICE_HEADING);
  setText(IDC_FIRST_CHOICE, IDS_FIRST_CHOICE);
  setText(IDC_SECOND_CHOICE, IDS_SECOND_CHOICE);
  // OnOK answers with the state of this button, so OK without any click gives 1.
  CheckDlgButton(IDC_FIRST_CHOICE, BST_CHECKED);
}

void CNoticeDlg::prepare() {
  SetWindowText(getText(IDS_SETUP));
  setText(IDC_NOTICE, IDS_NOTICE);
  picture_.SubclassDlgItem(IDC_NOTICE_PICTURE, this);
  picture_.Initialize(IDB_NOTICE, kTransparent, CTransStaticBmp::InParent);
}

// Ground and picture meet in the memory DC first, which avoids flicker.
BOOL CNoticeDlg::paintGround(CDC* dc) {
  CMemDC memory(dc);
  CRect area;
  GetClientRect(area);
  memory.FillSolidRect(area, GetSysColor(COLOR_BTNFACE));
  picture_.DrawBmp(&memory);
  return FALSE;
}

}  // namespace kiv
