#pragma once

namespace kiv {

/// Whether a file of this driver only comes to its place when the computer starts again.
bool isRestartPending();

}  // namespace kiv
