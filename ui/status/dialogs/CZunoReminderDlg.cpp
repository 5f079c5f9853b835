/*
 * Holds two reminder windows on a common base. The base offers one check box and, in store, turns
 * it into a flag and a date kept for the printer; the derived windows supply the names of the
 * options for these and, for the counting of use, the texts.
 */
#include "ui/status/dialogs/CZunoReminderDlg.h"

#include "ui/status/dialogs/ZunoHelp.h"
#include "ui/status/resources/dialogs.h"
#include "ui/status/resources/maintenance.h"

namespace kiv {

BEGIN_MESSAGE_MAP(ReminderDialog, CentreDialog)
  ON_BN_CLICKED(IDC_ZUNO_CLOSE, &ReminderDialog::OnClosed)
END_MESSAGE_MAP()

BOOL ReminderDialog::OnInitDialog() {
  // Checked from the start, so whoever closes the window without touching the box will be
  // reminded.
  CheckDlgButton(IDC_REMIND_ME, BST_CHECKED);
  return PlainDialog::OnInitDialog();
}

void ReminderDialog::store() {
  // The options yield the names of the registry values, not their contents.
  const CString flag = getOption(flagOption_), date = getOption(dateOption_);
  const bool reminds = IsDlgButtonChecked(IDC_REMIND_ME) == BST_CHECKED;
  centre.SetRegFlag(flag, reminds, centre.printer());
  // Each yes sets the date anew, so the time counts from the latest answer. A no removes it, and
  // only the cleared flag remains.
  if (reminds)
    centre.SetSystemDateValue(date, centre.printer());
  else
    centre.DeleteRegValue(date, centre.printer());
}

// ---- counting of use ----------------------------------------------------------------------------------------

BEGIN_MESSAGE_MAP(CZunoReminderDlg, ReminderDialog)
  ON_BN_CLICKED(IDC_REMINDER_HELP, &CZunoReminderDlg::OnHelp)
  ON_WM_HELPINFO()
END_MESSAGE_MAP()

CZunoReminderDlg::CZunoReminderDlg(CTSATabDlg& centre, Title title)
    : ReminderDialog(IDD_ZUNO_REMINDER, kParticipationReminder, "IDO_SHOWZUNOREMINDER_KEYNAME",
                     "IDO_ZUNOINSTALLTIME_KEYNAME", centre),
      title_(title) {}

BOOL CZunoReminderDlg::OnInitDialog() {
  SetWindowText(title_ == kOwnTitle ? getText(IDS_REMINDER_TITLE) : centre.printer());
  heading_.SubclassDlgItem(IDC_REMINDER_HEADING, this);
  heading_.SetBold();
  // kLeaving changes the heading and the text only; its title is the printer's name, as with
  // kPrinterName.
  const bool isLeaving = title_ == kLeaving;
  setTexts(*this, {{IDC_REMINDER_HEADING, isLeaving ? IDS_LEAVING_HEADING : IDS_ZUNO_TITLE},
                   {IDC_REMINDER_TEXT, isLeaving ? IDS_LEAVING_TEXT : IDS_REMINDER_TEXT},
                   {IDC_REMINDER_DETAILS, IDS_REMINDER_DETAILS},
                   {IDC_REMINDER_HELP, IDS_REMINDER_HELP},
                   {IDC_REMIND_ME, IDS_REMIND_ME},
                   {IDC_ZUNO_CLOSE, IDS_READ}});
  return ReminderDialog::OnInitDialog();
}

void CZunoReminderDlg::OnHelp() {
  showZunoHelp(centre);
}

// ---- registration -------------------------------------------------------------------------------------------

CRegistrationReminderDlg::CRegistrationReminderDlg(CTSATabDlg& centre)
    : ReminderDialog(IDD_REGISTRATION_REMINDER, kRegistrationReminder, "IDO_SHOWREGISTRATIONREMINDER_KEYNAME",
                     "IDO_REGISTRATIONINSTALLTIME_KEYNAME", centre) {}

}  // namespace kiv
