#pragma once
#include "ui/prefs/model/PrinterSettings.h"

namespace kiv {

// The driver's help, which is counted.

/// Opens a topic in the help program, which stays when the preferences close.
void LaunchHelpTopic(const PrinterSettings& settings, DWORD topic);
/// Beside one control: command HELP_CONTEXTPOPUP with its topic, or HELP_CONTEXTMENU with a table of controls and
/// topics.
void ShowHelp(const PrinterSettings& settings, HWND control, UINT command, DWORD_PTR data);

}  // namespace kiv
