#include "core/calls/System.h"

#include <optional>

#include "core/calls/SystemLifetime.h"
#include "framework/base/Guarded.h"

namespace kiv {
namespace {

Guarded<std::optional<DWORD>> nextClientId;

}  // namespace

LONG System::KivInitialize() {
  return SystemLifetime::start(module_);
}

LONG System::KivUninitialize() {
  return SystemLifetime::end();
}

// The ids of an earlier load may still be about: the time keeps them apart.
LONG System::KivGetClientId(LONG* clientId, const char*) {
  *clientId = nextClientId.change([](auto& next) {
    DWORD id = next ? *next : GetTickCount();
    if (id == 0) id = 1;
    next = id + 1;
    return static_cast<LONG>(id);
  });
  return ERROR_SUCCESS;
}

// These leave their trace, and that is all they are for.

LONG System::KivSetClientInfo(LONG, const char*, const char*) {
  return ERROR_SUCCESS;
}

LONG System::KivResume() {
  return ERROR_SUCCESS;
}

LONG System::KivSuspend() {
  return ERROR_SUCCESS;
}

}  // namespace kiv
