#pragma once
#include <afxwin.h>

#include "ui/ports/resource.h"

namespace kiv {

/// A message box with texts of the library's resources.
void showMessage(HWND owner, UINT text, UINT caption, UINT type);

}  // namespace kiv
