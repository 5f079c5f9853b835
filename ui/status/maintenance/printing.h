#pragma once
#include <span>

#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

// What the windows have the printer do. A printer that is not ready says so itself, and a host that cannot help is
// quoted in a box. The centre may have ended afterwards.

/// A file that lies beside this library.
void printFile(CTSATabDlg& centre, CWnd& window, const char* name);
void sendCommand(CTSATabDlg& centre, CWnd& window, std::span<const BYTE> command);

/// Says what the host has answered, unless it was 0. False then, and when the window has gone meanwhile. What `nothing`
/// says is for ERROR_NOT_FOUND.
bool hasSucceeded(CWnd& window, int answer, UINT nothing = 0);

}  // namespace kiv
