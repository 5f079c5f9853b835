#pragma once
#include <afxwin.h>

#include "ui/ports/resource.h"

namespace kiv {

/// Of the library's resources.
CString getText(UINT id);
/// A message box with texts of the library's resources.
void showMessage(HWND owner, UINT text, UINT caption, UINT type);
/// What the system says about a code.
void showFailure(HWND owner, int code);

/// Lets the person type over what the field holds.
void askAgain(CEdit& field);

}  // namespace kiv
