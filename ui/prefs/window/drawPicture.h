#pragma once
#include <afxwin.h>

namespace kiv {

/// Where the control of the dialog is, and in its size. On a context of the dialog.
void drawPicture(CDC& dc, CWnd& dialog, int control, UINT picture);

}  // namespace kiv
