#pragma once
#include "platform/include/winuser.h"

namespace platform {

/// What the owner of an edit is asked for each key and letter before the edit gets it: lParam is the MSG. TRUE: the
/// owner has a use for it.
constexpr UINT kKeyInEdit = 0x7F00;

/// An edit that is part of another control.
HWND makeInnerEdit(HWND owner, const RECT& place, DWORD style, int id = 0, LPCSTR text = "");
/// Opens or closes it as its owner is now. Owners call it when they paint, for programs change their styles at any
/// time.
void enableLikeOwner(HWND edit);
/// Also when its owner has just been opened, and has not painted since.
void giveFocusTo(HWND edit);

}  // namespace platform
