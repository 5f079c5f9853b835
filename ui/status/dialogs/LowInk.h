#pragma once
#include "ui/util/registry/StatusRecords.h"

namespace kiv {

/// The number of the text that says which ink is running out, and 0 when none is. At or below the alert an ink is
/// almost used up, at or below the warning it is getting low; both in per cent.
UINT getLowInkText(const INKINFO& ink, LONG alert, LONG warning);

}  // namespace kiv
