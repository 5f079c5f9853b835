#pragma once
#include <windows.h>
#include <winuser.h>

namespace kiv {

// For a dialog that must not be open twice: the second request brings the open one to the front.

constexpr size_t kMostUserData = 260;

/// What marks a dialog of this process. Its address is the window's own number GWLP_USERDATA.
struct UserDataHeader {
  HWND hwnd;
  DWORD reserved;
  LONG index;
  char szUserData[kMostUserData];  // cut to 259 characters
};

/// Marks the window with that text, in place of an earlier one.
BOOL SetUserDefinedData(HWND window, const char* text);
/// Brings all dialogs to the front that are marked with the text of `wanted`, and lets them flash once. TRUE also when
/// there is none.
BOOL FindDlgWindow(const UserDataHeader* wanted);

}  // namespace kiv
