#pragma once
#include "platform/include/afxwin/window.h"

/// Lets a dialog start, by what the call does with WM_INITDIALOG, and centres it then: not before, for it works out
/// where its controls are from the place that the template gives it. Not when it shows already or was moved meanwhile.
template <class Call>
BOOL startCentred(CWnd& dialog, Call start) {
  HWND window = dialog.m_hWnd;
  CRect before, after;
  ::GetWindowRect(window, before);
  BOOL result = start();
  bool isHidden = IsWindow(window) && !IsWindowVisible(window) && !IsIconic(window);
  ::GetWindowRect(window, after);
  if (isHidden && !(dialog.GetStyle() & WS_CHILD) && after.TopLeft() == before.TopLeft())
    dialog.CenterWindow();
  return result;
}
