#pragma once
#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

// What the topics of an installation do; they answer 1 when a window stays open.

/// 400: the printer's driver has just been installed. The maker of the computer may want no questions.
int installPrinter(CTSATabDlg& centre, int topic);
/// 401: the rest of an installation that another program leads through. Without a second step nobody sees it.
int installRest(CTSATabDlg& centre, int topic);
/// 402, 403, 417 to 419: says for some seconds which program is being installed.
int showInstalledProgram(CTSATabDlg& centre, int topic);
/// 410 to 416: opens the wizard on one of its pages. 600: on the one that registers.
int openInstallPage(CTSATabDlg& centre, int topic);
/// 411
int askForFax(CTSATabDlg& centre, int topic);
/// 420 and 421: only the companion programs, or those for faxes.
int installPrograms(CTSATabDlg& centre, int topic);
/// 430 and 431
int showFaxError(CTSATabDlg& centre, int topic);

}  // namespace kiv
