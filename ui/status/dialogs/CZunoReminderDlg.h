#pragma once
#include "ui/status/dialogs/SessionDialog.h"

namespace kiv {

/// Asks whether the customer wants to be asked again. However it closes, it keeps for this printer whether to remind
/// him, and since when; the host sees to it that it is done.
class ReminderDialog : public PlainDialog {
protected:
  /// The options are the names of those two values.
  ReminderDialog(UINT id, WindowKind kind, const char* flagOption, const char* dateOption, CTSATabDlg& centre)
      : PlainDialog(id, kind, centre), flagOption_(flagOption), dateOption_(dateOption) {}

  BOOL OnInitDialog() override;
  void store() override;
  void OnClosed() { OnCancel(); }
  DECLARE_MESSAGE_MAP()

private:
  const char *const flagOption_, *const dateOption_;
};

/// To take part in the counting of use.
class CZunoReminderDlg : public ReminderDialog {
public:
  enum Title {
    kPrinterName,
    kOwnTitle,
    kLeaving  // the printer's name, and that the counting ends with this window
  };
  explicit CZunoReminderDlg(CTSATabDlg& centre, Title title = kOwnTitle);

private:
  BOOL OnInitDialog() override;
  void OnHelp();
  BOOL OnHelpInfo(HELPINFO*) { return OnHelp(), TRUE; }
  DECLARE_MESSAGE_MAP()

  const Title title_;
  transbkstatic heading_;
};

/// To register the printer.
class CRegistrationReminderDlg : public ReminderDialog {
public:
  explicit CRegistrationReminderDlg(CTSATabDlg& centre);
};

}  // namespace kiv
