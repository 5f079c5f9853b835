#pragma once
#include <afxwin.h>

namespace kiv {

/// For windows that turn their pages themselves, by the keys of any sheet: 1 for Ctrl+Tab and Ctrl+PageDown, -1 for
/// Ctrl+Shift+Tab and Ctrl+PageUp, and 0 for all others.
inline int pagesTurnedBy(const MSG& message) {
  if (message.message != WM_KEYDOWN || GetKeyState(VK_CONTROL) >= 0) return 0;
  switch (message.wParam) {
    case VK_TAB:
      return GetKeyState(VK_SHIFT) < 0 ? -1 : 1;
    case VK_PRIOR:
      return -1;
    case VK_NEXT:
      return 1;
    default:
      return 0;
  }
}

}  // namespace kiv
