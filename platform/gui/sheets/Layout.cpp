#include "platform/gui/sheets/Layout.h"

#include <algorithm>

#include "platform/include/commctrl.h"
#include "platform/include/prsht.h"

namespace platform {

void layOutSheet(DialogPlan& sheet, SIZE page, const std::vector<SheetButton>& buttons) {
  constexpr int kMargin = 7, kGap = 6;
  constexpr SIZE kButton = {75, 23};
  SIZE tabs = {page.cx + 2 * kPageLeft, kPageTop + page.cy + 4};
  int row = static_cast<int>(buttons.size()) * (kButton.cx + kGap) - kGap;
  // A narrow page must not push its buttons out of the window.
  sheet.size = {std::max<LONG>(tabs.cx, row) + 2 * kMargin, tabs.cy + kButton.cy + 3 * kMargin};

  POINT place = {sheet.size.cx - kMargin - row, kMargin + tabs.cy + kMargin};
  for (const SheetButton& button : buttons) {
    sheet.controls.push_back({"Button", button.text, WS_CHILD | WS_VISIBLE | WS_TABSTOP | button.style, 0,
                              place, kButton, button.id});
    place.x += kButton.cx + kGap;
  }
  sheet.controls.push_back({WC_TABCONTROLA,
                            "",
                            WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_CLIPSIBLINGS | TCS_MULTILINE,
                            0,
                            {kMargin, kMargin},
                            tabs,
                            ID_PSTABCONTROL});
}

std::string sheetText(HINSTANCE module, LPCSTR textOrNumber) {
  constexpr size_t kLongestTitle = 256;
  auto number = reinterpret_cast<uintptr_t>(textOrNumber);
  if (number > 0xFFFF) return textOrNumber;
  std::string text(kLongestTitle, '\0');
  text.resize(LoadStringA(module, static_cast<UINT>(number), text.data(), static_cast<int>(text.size())));
  return text;
}

}  // namespace platform
