#pragma once
#include "bce/Bce.h"
#include "framework/base/Data.h"

namespace kiv::bce {

/// Whether status windows show what a Bpd printer says here, and the message that they know it by. A packet
///
///   A5 length length flags F0 kind ...
///
/// with the kind 73, and behind it what has changed, or with the kind 03, a prediction of when the toner will end.
bool statusWindowAlert(const Data& alert, Message& message);

}  // namespace kiv::bce
