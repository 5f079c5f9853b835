#pragma once
#include <string>
#include <string_view>

namespace platform {

/// What was copied last on this computer, in any program of the same user.
std::string copiedText();
void copyToAll(std::string_view text);

}  // namespace platform
