#pragma once
#include "driver/device/Pdev.h"

namespace kiv {

/// Answers what is the same for all documents, and hands on the rest.
ULONG answerEscape(PDEV& device, const EscapeCall& call);

}  // namespace kiv
