#pragma once
#include <optional>
#include <string>

#include "framework/base/Handle.h"
#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

/// Starts another program and waits for its end, while the windows go on working. What it answers; nothing when it has
/// not started, or when the centre has ended meanwhile.
std::optional<DWORD> RunProgram(const CTSATabDlg& centre, std::string commandLine);

// What such a wait is made of.

/// Starts a program that somebody will wait for; null when it cannot be started.
Handle startProgramToWaitFor(std::string commandLine);
/// Handles all messages that are there. When WM_QUIT was among them, the thread is to end: what it said is answered,
/// and is to be posted again.
std::optional<int> serveMessages();

}  // namespace kiv
