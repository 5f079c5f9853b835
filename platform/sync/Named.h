#pragma once
// Where named objects are found. Semaphores and OpenEventA have their place here.

#include <functional>
#include <memory>

#include "platform/laws/Waitable.h"
#include "platform/sync/NamedFile.h"

namespace platform {

/// A handle for the object of that name, with last error 0 when it is new, 183 when it was there; null with 6
/// when that is of another kind. All handles of a process for one name share one object, which `make` builds
/// on the file. Nobody else can open a new one before `make` has returned.
HANDLE createNamed(LPCSTR name, Kind kind, const SECURITY_ATTRIBUTES* security,
                   const std::function<std::shared_ptr<Waitable>(std::unique_ptr<NamedFile>)>& make);

}  // namespace platform
