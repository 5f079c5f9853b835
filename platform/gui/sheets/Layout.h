#pragma once
// Where the parts of a sheet stand, in its client area. Callers move them by hand afterwards, and add up these numbers.

#include "platform/gui/dialogs/Plan.h"

namespace platform {

// A page's place in the tab control.
constexpr int kPageLeft = 4, kPageTop = 25;

struct SheetButton {
  int id;
  std::string text;
  DWORD style = BS_PUSHBUTTON;
};

/// Client size and controls: the buttons, then the tab control, so that Tab comes to the pages, which lie above all,
/// then to the buttons and last to the tabs.
void layOutSheet(DialogPlan& sheet, SIZE largestPage, const std::vector<SheetButton>& buttons);

/// A text, or the one of that number.
std::string sheetText(HINSTANCE module, LPCSTR textOrNumber);

}  // namespace platform
