#pragma once
#include "platform/base/Inner.h"
#include "platform/include/windef.h"

namespace platform {

/// Whether somebody has cancelled the document that is being written on this handle of a printer. It costs a look, no question.
PLATFORM_INNER bool isPrintingCancelled(HANDLE printer);

}  // namespace platform
