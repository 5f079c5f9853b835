/*
 * Shows a notice about borderless printing, unless a number stored for the printer says that it is
 * known, and lets OK store that number.
 */
#include "ui/prefs/paper/BorderlessAlertDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlText.h"
#include "ui/prefs/window/PrinterNumbers.h"

namespace kiv {
namespace {

constexpr char kKey[] = "TSA", kIsKnown[] = "E2EShowAlert";

}  // namespace

IMPLEMENT_DYNAMIC(BorderlessAlertDlg, CDialog)

void BorderlessAlertDlg::showUnlessKnown(const PrinterSettings& settings) {
  PrinterNumbers numbers(settings.GetFriendlyName());
  if (!numbers.open(kKey)) return;
  // A number that cannot be read counts as 0, so the notice is shown.
  const LONG isKnown = numbers.readOrStore(kKey, kIsKnown, 0).value_or(0);
  preferences().spy.OutputData("E2EShowAlert regkey =");
  preferences().spy.OutputData(isKnown);
  if (!isKnown) BorderlessAlertDlg(settings).DoModal();
}

BOOL BorderlessAlertDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  SetWindowText(settings_.GetFriendlyName());
  constexpr ControlText kTexts[] = {{IDC_BORDERLESS_NOTICE, TXT_BORDERLESS_TEXT},
                                    {IDC_NOT_AGAIN, TXT_NOT_AGAIN}};
  setTexts(*this, kTexts, font_);
  return TRUE;
}

void BorderlessAlertDlg::OnOK() {
  // Stores 1 or 0 by the box. Cancelling does not come through here and leaves the number as it
  // was.
  PrinterNumbers(settings_.GetFriendlyName())
      .store(kKey, kIsKnown, IsDlgButtonChecked(IDC_NOT_AGAIN) != BST_UNCHECKED);
  EndDialog(IDOK);
}

}  // namespace kiv
