#pragma once
#include <afxwin.h>

namespace kiv {

/// An unmarked radio button takes the focus for a click. This one is only shown as the next to be chosen.
inline void focusQuietly(CWnd& control) {
  control.SendMessage(BM_SETDONTCLICK, TRUE);
  control.SetFocus();
  control.SendMessage(BM_SETDONTCLICK, FALSE);
}

}  // namespace kiv
