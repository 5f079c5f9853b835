#include "ui/prefs/window/ControlHelp.h"

#include <algorithm>

#include "ui/prefs/Help.h"

namespace kiv {

constexpr UINT kInPopup = 8;  // the command for a topic in a small window

bool showHelpOf(const HELPINFO& request, std::span<const ControlHelp> topics,
                const PrinterSettings& settings) {
  const auto row = std::ranges::find(topics, request.iCtrlId, &ControlHelp::control);
  if (row == topics.end() || row->topic == ControlHelp::kNone) return false;
  ShowHelp(settings, static_cast<HWND>(request.hItemHandle), kInPopup, row->topic);
  return true;
}

void showHelpMenu(CWnd& control, std::span<const ControlHelp> topics, const PrinterSettings& settings,
                  UINT command) {
  std::vector<DWORD> table;
  for (const ControlHelp& row : topics)
    table.insert(table.end(), {static_cast<DWORD>(row.control), row.menuTopic});
  table.insert(table.end(), {0, 0});
  ShowHelp(settings, control, command, reinterpret_cast<DWORD_PTR>(table.data()));
}

}  // namespace kiv
