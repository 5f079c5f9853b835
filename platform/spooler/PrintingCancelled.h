#pragma once
#include "platform/base/Inner.h"
#include "platform/include/windef.h"

namespace platform {

/// Whether nobody wants the document any more that is being written on this handle of a printer. It costs a look, no
/// question.
PLATFORM_INNER bool isPrintingCancelled(HANDLE printer);

}  // namespace platform
