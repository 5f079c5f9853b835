/*
 * Opens the driver's help file, whose path is the module folder with the product's file name.
 */
#include "ui/prefs/Help.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/ProductFileNames.h"
#include "ui/util/services/Help.h"

namespace kiv {

static CString getHelpFile(const PrinterSettings& settings) {
  return settings.moduleFolder + ProductFileNames::DriverHelpFile;
}

void LaunchHelpTopic(const PrinterSettings& settings, DWORD topic) {
  // If the help program does not start, ShowHelp opens the same topic without a control.
  if (!startHelpProgram(getHelpFile(settings).GetString(), topic))
    ShowHelp(settings, nullptr, HELP_CONTEXT, topic);
  // Written whichever way the topic was opened.
  preferences().usage.WriteData(24597, settings.serialNumber);
}

void ShowHelp(const PrinterSettings& settings, HWND control, UINT command, DWORD_PTR data) {
  ZunoWinHelp(control, getHelpFile(settings), command, data, settings.serialNumber);
}

}  // namespace kiv
