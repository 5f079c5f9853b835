#pragma once
#include <memory>

#include "platform/base/Descriptor.h"
#include "platform/include/winsvc.h"

namespace platform {

/// What a service says of itself, for all to read. It counts only while the service's process holds the file's
/// lock, which it inherits from whoever starts it.
SERVICE_STATUS readServiceState(const std::string& name);

/// Whether an administrator's runs, which is there for everybody.
bool isServedForAll(const std::string& name);
/// Whether there is an ordinary user's own, whatever it is just doing.
bool isServedForOne(const std::string& name);

/// Can be read from when a service has said something new of itself or ended, or its manager has come, until that is
/// skipped. None when the system has no room for another watch.
Descriptor watchServices();
void skipNews(int watch);

/// A new record, "about to start", locked. With the lock on "services/state/" held, and only for a service whose
/// state is "stopped". None when it cannot be written.
Descriptor newServiceState(const std::string& name);

bool writeServiceState(int file, const SERVICE_STATUS& status);

}  // namespace platform
