#pragma once

namespace platform {

/// Does something for those who stay, as the last act of this process; there is one at most. Other threads still run
/// meanwhile, and may hold any lock. It is not done when the process is killed.
void setLastAct(void (*act)());

}  // namespace platform
