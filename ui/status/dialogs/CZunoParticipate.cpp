/*
 * Shows the stored participation level as a pair of choices, with a marketing box that depends on
 * the first. showLevel sets the controls from what is stored, OnChoice keeps them consistent while
 * the user clicks, and store writes the result to the participation level, the usage data and the
 * printer's registry flag. The links open help topics or start a separate program.
 */
#include "ui/status/dialogs/CZunoParticipate.h"

#include "ui/status/dialogs/ZunoHelp.h"
#include "ui/status/resources/dialogs.h"
#include "ui/status/resources/help.h"
#include "ui/util/services/CDataRetriever.h"
#include "ui/util/services/startProgram.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CZunoParticipate, CentreDialog)
  ON_BN_CLICKED(IDC_ZUNO_CLOSE, &CZunoParticipate::OnClosed)
  ON_BN_CLICKED(IDC_CHOICE_YES, &CZunoParticipate::OnChoice)
  ON_BN_CLICKED(IDC_CHOICE_NO, &CZunoParticipate::OnChoice)
  ON_BN_CLICKED(IDC_CHOICE_HELP, &CZunoParticipate::OnHelp)
  ON_WM_HELPINFO()
  ON_BN_CLICKED(IDC_PRIVACY_HELP, &CZunoParticipate::OnPrivacyHelp)
  ON_BN_CLICKED(IDC_VIEW_DATA, &CZunoParticipate::OnViewData)
END_MESSAGE_MAP()

CZunoParticipate::CZunoParticipate(CTSATabDlg& centre)
    : WhiteWindow(IDD_ZUNO_CHOICE, kParticipationChoice, centre) {}

BOOL CZunoParticipate::OnInitDialog() {
  shared().spy.OutputData("CZunoParticipate::OnInitDialog()");
  WhiteWindow::OnInitDialog();
  setPicture(IDC_BANNER, IDB_CHOICE_BANNER, CTransStaticBmp::TopLeft);
  SetWindowText(centre.printer());
  constexpr int kFactor = 9;
  setLabel(IDC_CHOICE_HEADING, IDS_CHOICE_HEADING, true).SetSize(getSize(IDS_HEADING_SIZE, kFactor));
  setLabel(IDC_CHOICE_TEXT, IDS_CHOICE_TEXT);
  for (auto [control, text] : {std::pair{IDC_CHOICE_HELP, IDS_CHOICE_HELP},
                               {IDC_PRIVACY_HELP, IDS_PRIVACY_HELP},
                               {IDC_VIEW_DATA, IDS_VIEW_DATA}})
    setLink(control, text, 0, 20);
  setLabel(IDC_CHOICE_QUESTION, IDS_CHOICE_QUESTION, true);
  setLabel(IDC_LEVEL_CAPTION, IDS_LEVEL_CAPTION);
  setLabel(IDC_CHOICE_CHANGE, IDS_CHOICE_CHANGE);
  setButton(IDC_ZUNO_CLOSE, IDS_CLOSE, IDB_CHOICE_BUTTON, IDB_CHOICE_BUTTON_DOWN);
  SetDlgItemText(IDC_MARKETING, getText(IDS_MARKETING));
  showLevel();
  GetDlgItem(IDC_ZUNO_CLOSE)->SetFocus();
  // FALSE tells Windows that the focus has been set here; TRUE would let it move to the first
  // control.
  return FALSE;
}

void CZunoParticipate::showLevel() {
  // The level read here has other codes than the one written: 2 and 3 here, but 1 and 0 in store.
  constexpr int kTakesPart = 2, kDoesNot = 3;
  const int level = CDataRetriever().GetParticipationLevel();
  const bool takesPart = level == kTakesPart, doesNot = level == kDoesNot;
  setLabel(IDC_LEVEL, takesPart ? IDS_LEVEL_YES
                      : doesNot ? IDS_LEVEL_NO
                                : IDS_LEVEL_UNKNOWN)
      .SetTextColor(0xFF0000);
  CheckDlgButton(IDC_CHOICE_YES, takesPart);
  CheckDlgButton(IDC_CHOICE_NO, doesNot);
  // With any other level neither choice is checked, and the button stays disabled until OnChoice
  // enables it.
  GetDlgItem(IDC_ZUNO_CLOSE)->EnableWindow(takesPart || doesNot);

  const CString flag = getOption("IDO_MARKETING_CHEKCBOX_KEYNAME");
  // The stored flag counts only for those who take part; for others the box is cleared and
  // disabled, whatever the registry says.
  CheckDlgButton(IDC_MARKETING, takesPart && centre.GetRegFlag(flag, centre.printer()) == 1);
  GetDlgItem(IDC_MARKETING)->EnableWindow(takesPart);
}

void CZunoParticipate::paint(CDC& dc) {
  WhiteWindow::paint(dc);
  CRect line;
  GetDlgItem(IDC_CHOICE_LINE)->GetWindowRect(line);
  ScreenToClient(line);
  // The control only marks the place; the line is drawn by hand, a dark row above a light one,
  // which looks engraved. With top 100 and height 10 the rows are 102 and 103.
  const int y = line.top + line.Height() / 2 - 3;
  dc.FillSolidRect(line.left, y, line.Width(), 1, GetSysColor(COLOR_BTNSHADOW));
  dc.FillSolidRect(line.left, y + 1, line.Width(), 1, GetSysColor(COLOR_BTNHIGHLIGHT));
}

void CZunoParticipate::OnChoice() {
  const bool takesPart = isChecked(IDC_CHOICE_YES);
  GetDlgItem(IDC_ZUNO_CLOSE)->EnableWindow();
  // Marketing presupposes taking part. The box is cleared as well as disabled, since store reads
  // its check mark and not whether it is enabled.
  if (!takesPart) CheckDlgButton(IDC_MARKETING, BST_UNCHECKED);
  GetDlgItem(IDC_MARKETING)->EnableWindow(takesPart);
}

void CZunoParticipate::store() {
  shared().spy.OutputData("CZunoParticipate::OnCloseButton()");
  // With neither choice checked this is 0, the same as a no.
  CDataRetriever().SetParticipationLevel(isChecked(IDC_CHOICE_YES));
  constexpr WORD kMarketing = 0x1009;
  const bool isWelcome = isChecked(IDC_MARKETING);
  // The usage data has 0 for a checked box and 255 for a cleared one, while the registry flag
  // below takes the plain truth value.
  shared().usage.WriteData(kMarketing, isWelcome ? 0 : 255, 0, centre.serialNumber());
  centre.SetRegFlag(getOption("IDO_MARKETING_CHEKCBOX_KEYNAME"), isWelcome, centre.printer());
}

// ---- links --------------------------------------------------------------------------------------------------

void CZunoParticipate::OnHelp() {
  WinHelpA(nullptr, getZunoHelpFile("IDO_ZUNO_HELPFILE"), HELP_CONTEXT, IDH_COUNTING);
}

void CZunoParticipate::OnPrivacyHelp() {
  WinHelpA(nullptr, getZunoHelpFile("IDO_ZUNO_PP_HELPFILE"), HELP_CONTEXT, IDH_PRIVACY);
}

void CZunoParticipate::OnViewData() {
  CSpy& spy = shared().spy;
  // Whatever the option's name suggests, its value is used as the name of a program in this
  // folder.
  const CString program = getOwnFolder() + getOption("IDO_ZUNO_VIEWDATA_XMLFILE");
  spy.OutputData("Launch ViewData exe()");
  spy.OutputData(program);
  // The quotes keep a path with spaces together as one item of the command line.
  if (startProgram(('"' + program + '"').GetString()) == ERROR_SUCCESS) return;
  spy.OutputData("CreateProcess() Return Code");
  spy.OutputData(0);
}

}  // namespace kiv
