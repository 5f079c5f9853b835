#pragma once
#include "platform/include/winnls.h"

namespace platform {

/// Its English name; null for a locale that is none.
const char* countryOf(LCID locale);

}  // namespace platform
