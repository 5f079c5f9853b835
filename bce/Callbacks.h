#pragma once
// What the client library calls, on its own threads, when a printer or one of its jobs has something to say. Each
// becomes a message to the program's window. Registrations for them: see Captures.cpp.

#include "api/Callbacks.h"

namespace kiv::bce {

AlertCallback onAlert;
NotificationCallback onNotification;

}  // namespace kiv::bce
