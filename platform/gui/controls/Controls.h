#pragma once
// For the windows room alone.

namespace platform {

/// Registers the window classes of all controls. Called once, before anybody looks for a class.
void registerControls();

}  // namespace platform
