#pragma once
#include <optional>
#include <string>

#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

/// Starts another program and waits for its end, while the windows go on working. What it answers; nothing when it has not
/// started, or when the centre has ended meanwhile.
std::optional<DWORD> runProgram(const CTSATabDlg& centre, std::string commandLine);

}  // namespace kiv
