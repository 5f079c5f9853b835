#pragma once
// Where alerts wait until the program asks for them, and who is told that they are there. Any thread may call; nothing
// else is called meanwhile.

#include "bce/Bce.h"
#include "framework/base/Data.h"

namespace kiv::bce {

/// There is one window for all printers, the one that was given last, for as long as the system knows the program by
/// the same id.
struct Target {
  LONG clientId = 0;
  HWND window = nullptr;
};

/// Answers the one before.
Target setTarget(const Target& target);
/// Null when this client has none.
HWND findWindow(LONG clientId);

/// Answers the alert's id. It stays until that comes round again, after 65535 others.
WORD keepAlert(const Data& alert);
void restartAlertIds();

}  // namespace kiv::bce
