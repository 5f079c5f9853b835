#pragma once
#include <span>

#include "ui/prefs/model/PrinterSettings.h"

namespace kiv {

/// A control, and what the help file has about it: a topic for F1, and one for the menu of the right mouse button.
struct ControlHelp {
  static constexpr DWORD kNone = static_cast<DWORD>(-1);

  int control;
  DWORD topic;
  DWORD menuTopic = kNone;
};

/// On WM_HELP. False for controls without a topic: they are explained by the page.
bool showHelpOf(const HELPINFO& request, std::span<const ControlHelp> topics,
                const PrinterSettings& settings);
/// On WM_CONTEXTMENU, for the control under the mouse.
void showHelpMenu(CWnd& control, std::span<const ControlHelp> topics, const PrinterSettings& settings,
                  UINT command = HELP_CONTEXTMENU);

}  // namespace kiv
