/*
 * Runs a message loop of its own while a window holds the capture, giving keys and mouse to a
 * callback and dispatching the rest.
 */
#include "platform/gui/windows/InputLoop.h"

namespace platform {

bool takeInputFor(HWND window, const std::function<bool(const MSG&)>& take) {
  SetCapture(window);
  while (GetCapture() == window) {
    MSG message;
    if (GetMessageA(&message, nullptr, 0, 0) <= 0) {
      // WM_QUIT has been taken from the queue here, so it is posted again for the outer loop.
      PostQuitMessage(static_cast<int>(message.wParam));
      break;
    }
    const bool isKey = message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST;
    const bool isMouse = message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST;
    if (!isKey && !isMouse) {
      DispatchMessageA(&message);
    } else if (take(message)) {
      if (GetCapture() == window) ReleaseCapture();
      return true;
    }
  }
  if (GetCapture() == window) ReleaseCapture();
  return false;
}

POINT pointOf(LPARAM parameter) {
  auto both = static_cast<uintptr_t>(parameter);
  // SHORT brings the sign back: 0xFFFB becomes -5.
  return {static_cast<SHORT>(LOWORD(both)), static_cast<SHORT>(HIWORD(both))};
}

}  // namespace platform
