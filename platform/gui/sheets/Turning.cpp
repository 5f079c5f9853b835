// How a sheet turns to another of its pages.

#include "platform/gui/sheets/Layout.h"
#include "platform/gui/sheets/Sheet.h"
#include "platform/include/commctrl.h"

namespace platform {

/// Makes it at first use, in the place that the tab control has then.
HWND Sheet::windowOf(int index) {
  HPROPSHEETPAGE__& page = *pages_[index];
  if (page.window) return page.window;
  if (page.record.dwFlags & PSP_USECALLBACK && !page.record.pfnCallback(nullptr, PSPCB_CREATE, &page.record))
    return nullptr;
  RECT tabs = {};
  GetWindowRect(control(ID_PSTABCONTROL), &tabs);
  POINT corner = {tabs.left, tabs.top};
  ScreenToClient(window_, &corner);
  page.plan.place = {corner.x + kPageLeft, corner.y + kPageTop};
  HWND made = buildDialog(page.plan, page.record.hInstance, window_, page.record.pfnDlgProc);
  if (made) startDialog(made, reinterpret_cast<LPARAM>(&page.record), false);
  return page.window = IsWindow(made) ? made : nullptr;
}

LRESULT Sheet::tell(int index, UINT code, LPARAM parameter) {
  if (!page(index) || !page(index)->window) return 0;
  PSHNOTIFY notice = {{window_, 0, code}, parameter};
  return SendMessageA(page(index)->window, WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&notice));
}

bool Sheet::show(int index) {
  if (index == current_) return true;
  bool isLeft = !tell(current_, PSN_KILLACTIVE);
  for (; isLeft && page(index) && windowOf(index); ++index)
    if (tell(index, PSN_SETACTIVE) != -1) {
      turnTo(index);
      return true;
    }
  SendMessageA(control(ID_PSTABCONTROL), TCM_SETCURSEL, current_, 0);
  return false;
}

void Sheet::turnTo(int index) {
  HWND next = page(index)->window;
  HWND previous = page(current_) ? page(current_)->window : nullptr;
  bool hadFocus = previous && IsChild(previous, GetFocus());
  current_ = index;
  SendMessageA(control(ID_PSTABCONTROL), TCM_SETCURSEL, index, 0);
  SetWindowPos(next, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE | SWP_SHOWWINDOW);
  if (hadFocus)
    if (HWND first = GetNextDlgTabItem(next, nullptr, FALSE)) focusControl(first);
  if (previous) ShowWindow(previous, SW_HIDE);
}

bool Sheet::apply(bool isLast) {
  if (tell(current_, PSN_KILLACTIVE)) return false;
  for (int i = 0; page(i); ++i) {
    LRESULT answer = tell(i, PSN_APPLY, isLast);
    if (answer == PSNRET_NOERROR) continue;
    if (answer != PSNRET_INVALID_NOCHANGEPAGE) show(i);
    return false;
  }
  changed_.clear();
  if (HWND button = control(ID_APPLYNOW)) EnableWindow(button, FALSE);
  return true;
}

}  // namespace platform
