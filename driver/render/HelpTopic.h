#pragma once
#include <windows.h>

namespace kiv {

/// Tells the person at the computer why a page can't be printed. The driver may run where nobody sees a window, so the
/// help is a program of its own in that person's session; only without one, `owner` gets it.
void showHelpTopic(HWND owner, int topic);

}  // namespace kiv
