#pragma once
#include <string_view>
#include <vector>

#include "platform/gui/screen/Screen.h"

namespace platform {

/// What a keyboard reports when keys are pressed and let go: "Alt+D", "Ctrl+Shift+Tab", "F1", "a". Nothing for a name
/// that no key has.
std::vector<screen::Input> pressKeys(std::string_view name);
/// The same for a character of code page 1252, which may need Shift.
std::vector<screen::Input> typeCharacter(char character);

}  // namespace platform
