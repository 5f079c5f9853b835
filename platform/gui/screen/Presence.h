#pragma once
#include "platform/base/Descriptor.h"
#include "platform/base/Inner.h"

namespace platform::screen {

/// Somebody who answers the questions of a computer's programs without a display: a test, or a person at a shell.
class PLATFORM_INNER Presence {
public:
  Presence();

private:
  // run/desks/USER, in which each has a byte locked. Only that user can: so programs with more rights do not wait for
  // strangers.
  Descriptor file_;
};

/// Whether there is one who could drive this process: of its own user, or for an administrator's another administrator.
PLATFORM_INNER bool isSomebodyPresent();

}  // namespace platform::screen
