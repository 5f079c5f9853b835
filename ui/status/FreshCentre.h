#pragma once
#include <memory>

#include "platform/computer/FreshStart.h"
#include "ui/status/centre/StatusLibrary.h"
#include "ui/status/wizard/CompanionApps.h"

namespace kiv {

/// For fixtures: a fresh start also for what the library remembers until it is unloaded. It is compiled into the test
/// program, which never is.
class FreshCentre : platform::FreshStart {
protected:
  FreshCentre() {
    std::destroy_at(&shared());
    std::construct_at(&shared());
    CompanionApps::hasRun = {};
    CompanionApps::docInstall = true;
  }
};

}  // namespace kiv
