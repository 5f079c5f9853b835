/*
 * Gives the centre's windows their help topics and their common ways to open and close. A window
 * that stays open beside the others reports its closing to the centre, which may end because of
 * it.
 */
#include "ui/status/centre/CentreWindow.h"

#include <algorithm>

#include "ui/status/centre/CTSATabDlg.h"
#include "ui/status/resources/help.h"
#include "ui/util/services/Help.h"

namespace kiv {

static constexpr struct {
  WindowKind window;
  DWORD topic;
} kHelp[] = {{kCartridges, IDH_NEW_CARTRIDGES}, {kAlignment, IDH_ALIGNMENT},
             {kCleaning, IDH_CLEANING},         {kPrintQuality, IDH_CLEANING},
             {kCalibration, IDH_PAPER_SENSOR},  {kTankInstallation, IDH_INK},
             {kTankVerification, IDH_INK},      {kInkReorder, IDH_SUPPLIES},
             {kRegistration, IDH_REGISTERING},  {kRegistrationReminder, IDH_REGISTERING},
             {kPrinterAlert, IDH_TROUBLE}};

bool explain(CentreWindow& window, const CTSATabDlg& centre) {
  const auto found = std::ranges::find(kHelp, window.kind, [](auto& row) { return row.window; });
  // Without a row the answer is false, and DefWindowProc passes WM_HELP on to the base class.
  if (found == std::end(kHelp)) return false;
  ZunoWinHelp(window.window(), getHelpFile(), HELP_CONTEXT, found->topic, centre.serialNumber());
  return true;
}

template <class Base>
void ClosingWindow<Base>::close(int result) {
  // The window goes before the centre hears of it. A modal one reports nothing, since its result
  // reaches the caller of run().
  end(result);
  if (!isModal_) centre.ShutDown(kind);
}
// close() is defined only here, so another base class that uses it needs its own line.
template class ClosingWindow<CDialog>;
template class ClosingWindow<CWizardSheet>;

bool CentreDialog::show() {
  if (!Create(m_lpszTemplateName)) return false;
  ShowWindow(SW_SHOW);
  return true;
}

bool CentreSheet::show() {
  return Create(nullptr, WS_VISIBLE);
}

}  // namespace kiv
