#include "ui/util/services/serveWindows.h"

#include <winuser.h>

namespace kiv {

bool serveWindows(DWORD milliseconds, HANDLE until) {
  const DWORD count = until ? 1 : 0, begin = GetTickCount();
  for (DWORD passed = 0; passed < milliseconds; passed = GetTickCount() - begin) {
    const DWORD reason = MsgWaitForMultipleObjects(count, &until, FALSE, milliseconds - passed, QS_ALLINPUT);
    if (reason != WAIT_OBJECT_0 + count) return true;
    for (MSG message; PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE);) {
      if (message.message == WM_QUIT) return PostQuitMessage(static_cast<int>(message.wParam)), false;
      TranslateMessage(&message);
      DispatchMessageA(&message);
    }
  }
  return true;
}

}  // namespace kiv
