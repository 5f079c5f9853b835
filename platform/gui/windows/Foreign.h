#pragma once
// Windows of other processes. Each process that has windows listens in run/windows/ under a name that nobody can know
// before, and the others of its user ask it:
//
//   NUMBER~USER.ANY        all administrators are one user, 0
//
//   kind window message wParam lParam class title      an answer of 64 bits
//
// Messages whose parameters are addresses do not arrive. A process that stands still, does not answer within a moment
// or has ended has no windows. Its name there goes with it; when it was killed, whoever finds the name takes it away.

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Inner.h"
#include "platform/include/winuser.h"

namespace platform {

/// From the first call on others find this process. Answers its number, 0 when its user has no more.
DWORD joinProcesses();
bool isForeign(HWND window);
/// The numbers of all that have windows, this one among them.
PLATFORM_INNER std::vector<DWORD> processesWithWindows();
/// Where that one listens, in run/; a name that nobody has when there is none.
PLATFORM_INNER std::string doorOf(DWORD process);

HWND findForeignWindow(const char* className, const char* title);
void broadcastToOthers(UINT message, WPARAM wParam, LPARAM lParam);
/// Serves messages to the calling thread's own windows meanwhile.
LRESULT sendToOther(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
bool postToOther(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
/// Hands one of screen/Door.h's questions to each, and waits for no answer.
void tellOtherProcesses(std::string_view request);

}  // namespace platform
