#pragma once
#include <string>

#include "ui/install/InstallDialogs.h"

namespace kiv {

// The name under which the panels of network printers list this computer, and the PIN that they ask for. Both answer
// a dialog::Answer.

int fillPinRecord(dialog::PinScreenRecord& record);
/// Keeps the old name unless a printer has taken the new one and none knows it for another computer. `port` is that of
/// a printer which is just being installed, or empty.
int applyPinRecord(const dialog::PinScreenRecord& record, const std::string& port);

}  // namespace kiv
