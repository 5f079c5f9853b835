#pragma once
// What a dialog is made from, in pixels: read from a template, or put together here for message boxes and sheets.

#include <optional>
#include <string>
#include <vector>

#include "platform/include/winuser.h"

namespace platform {

// Dialog units to pixels. The base is fixed, whatever the font: callers add up pixels that only meet with it.
constexpr int acrossUnits(int units) {
  return (units * 6 + 2) >> 2;
}
constexpr int downUnits(int units) {
  return (units * 13 + 4) >> 3;
}

struct ControlPlan {
  std::string className;
  std::string title;  // "#101" names a picture by its number
  DWORD style = WS_CHILD | WS_VISIBLE;
  DWORD extendedStyle = 0;
  POINT place = {};
  SIZE size = {};
  int id = -1;
};

struct DialogPlan {
  std::string className = "#32770";
  std::string title;
  DWORD style = 0;
  DWORD extendedStyle = 0;
  POINT place = {};  // of the window
  SIZE size = {};    // of its client area
  std::string face = "MS Shell Dlg";
  int points = 8;
  std::vector<ControlPlan> controls;  // the first one lies on top, and Tab begins with it

  /// Nothing when there is no template, or one of another form. It has no length, so it is trusted as the code is that
  /// it comes with.
  static std::optional<DialogPlan> read(const DLGTEMPLATE* dialog);
  /// From a module's resources; the name may be a number.
  static std::optional<DialogPlan> load(HINSTANCE module, LPCSTR name);
};

}  // namespace platform
