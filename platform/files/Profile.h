#pragma once
#include <string_view>

#include "platform/include/windef.h"

namespace platform {

/// Makes a change for this process that it has no right to make itself. Answers a code, 5 for what is nobody's right.
using ProfileWriter = DWORD (*)(std::string_view file, std::string_view section, std::string_view key,
                                std::string_view value);
void letOtherChangeProfiles(ProfileWriter writer);

}  // namespace platform
