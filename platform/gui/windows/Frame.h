#pragma once
// What a window has around its client area, and what people do with it.

#include "platform/gui/windows/Window.h"

namespace platform {

void paintFrame(HWND window);
/// As if it were the active one, or not.
void paintFrame(HWND window, bool isActive);
/// Which part of the window lies there: HTCLIENT, HTCAPTION, HTCLOSE ...
int partAt(HWND window, POINT screenPoint);
/// The left button goes down on that part. Returns when it is up again: the window may have been moved, or be gone.
void pressPart(HWND window, int part);
/// Sends WM_HELP for the window, which climbs to its parents.
void askForHelp(HWND window);
/// WM_SYSCOMMAND.
void obey(HWND window, UINT command);

}  // namespace platform
