#include "ui/prefs/window/ControlHelp.h"

#include <algorithm>

#include "ui/prefs/Help.h"

namespace kiv {

constexpr UINT kInPopup = 8;  // the command for a topic in a small window

bool showHelpOf(const HELPINFO& request, std::span<const ControlHelp> topics,
                const PrinterSettings& settings) {
  for (const ControlHelp& row : topics)
    for (const auto& controls : {row.controls, row.withoutMenu})
      if (std::ranges::find(controls, request.iCtrlId) != controls.end()) {
        ShowHelp(settings, static_cast<HWND>(request.hItemHandle), kInPopup, row.topic);
        return true;
      }
  return false;
}

void showHelpMenu(CWnd& control, std::span<const ControlHelp> topics, const PrinterSettings& settings,
                  UINT command) {
  constexpr auto kNone = static_cast<DWORD>(-1);
  std::vector<DWORD> table;
  for (const ControlHelp& row : topics)
    for (int id : row.controls) table.insert(table.end(), {static_cast<DWORD>(id), row.topic});
  // The first row with a control counts. One that has none would get a menu that leads nowhere.
  table.insert(table.end(), {static_cast<DWORD>(control.GetDlgCtrlID()), kNone, 0, 0});
  ShowHelp(settings, control, command, reinterpret_cast<DWORD_PTR>(table.data()));
}

}  // namespace kiv
