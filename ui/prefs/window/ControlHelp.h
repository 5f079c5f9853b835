#pragma once
#include <initializer_list>
#include <span>

#include "ui/prefs/model/PrinterSettings.h"

namespace kiv {

/// A topic of the help file, and the controls that it explains: for F1, the question mark of the caption, and the menu
/// of the right mouse button.
///
///   constexpr ControlHelp kHelp[] = {{IDH_PORTRAIT, {IDC_PORTRAIT}, {IDC_PORTRAIT_PICTURE}}, ...};
struct ControlHelp {
  DWORD topic;
  std::initializer_list<int> controls;
  std::initializer_list<int> withoutMenu = {};  // what only stands beside them
};

/// On WM_HELP. False for controls without a topic: they are explained by the page.
bool showHelpOf(const HELPINFO& request, std::span<const ControlHelp> topics,
                const PrinterSettings& settings);
/// On WM_CONTEXTMENU, for the control under the mouse.
void showHelpMenu(CWnd& control, std::span<const ControlHelp> topics, const PrinterSettings& settings,
                  UINT command = HELP_CONTEXTMENU);

}  // namespace kiv
