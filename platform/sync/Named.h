#pragma once
// Where named objects are found.

#include <functional>
#include <memory>

#include "platform/base/Waitable.h"
#include "platform/sync/NamedFile.h"

namespace platform {

/// A handle for the object of that name, with last error 0 when it is new, 183 when it was there; null with 6
/// when that is of another kind. All handles of a process for one name share one object, which `make` builds
/// on the file. Nobody else can open a new one before `make` has returned.
using MakeNamed = std::function<std::shared_ptr<Waitable>(std::unique_ptr<NamedFile>)>;
HANDLE createNamed(LPCSTR name, Kind kind, const SECURITY_ATTRIBUTES* security, const MakeNamed& make);

/// The same for an object that is there; otherwise null with last error 2.
HANDLE openNamed(LPCSTR name, Kind kind, const MakeNamed& make);

}  // namespace platform
