#pragma once
#include <windows.h>

namespace kiv {

/// A message box that reads from right to left where the product's language does.
int QnlMessageBox(HWND owner, const char* text, const char* caption, UINT type);

}  // namespace kiv
