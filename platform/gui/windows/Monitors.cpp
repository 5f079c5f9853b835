// Monitors as programs ask for them: a handle is a place in the list, counted from 1.

#include "platform/base/LastError.h"
#include "platform/gui/screen/Screens.h"
#include "platform/gui/windows/Tree.h"

using namespace platform;

HMONITOR WINAPI MonitorFromWindow(HWND window, DWORD) {
  // The middle of the window decides: one from 100 to 300 across counts as being at 200. The flags
  // are ignored.
  RECT area{};
  GetWindowRect(window, &area);
  const size_t place = screen::nearestMonitor(screen::monitors(),
                                              {(area.left + area.right) / 2, (area.top + area.bottom) / 2});
  // Counting from 1 keeps the first monitor's handle from being null.
  return reinterpret_cast<HMONITOR>(place + 1);
}

BOOL WINAPI GetMonitorInfoA(HMONITOR monitor, MONITORINFO* info) {
  const auto all = screen::monitors();
  // A null handle wraps round to the largest size_t, so the one comparison with the size refuses
  // it too.
  const size_t place = reinterpret_cast<size_t>(monitor) - 1;
  if (place >= all.size() || !info || info->cbSize != sizeof *info) return fail(ERROR_INVALID_PARAMETER);
  info->rcMonitor = fromRect(all[place].area);
  info->rcWork = fromRect(all[place].free);
  info->dwFlags = place == 0 ? MONITORINFOF_PRIMARY : 0;
  return TRUE;
}
