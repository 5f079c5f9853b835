#pragma once
#include <string>

#include "platform/include/winsvc.h"
#include "platform/sockets/Conversation.h"

namespace platform {

/// What a service's process answers to a control, a number of 32 bits. It answers when its handler has returned.
struct ControlAnswer {
  DWORD code;
  SERVICE_STATUS status;
};

/// Asked by who starts a service. It never reaches the handler; any user may ask.
constexpr DWORD kIsStarted = 0;

/// 1062 when the service does not run, 1053 when it has not answered within 30 s.
ControlAnswer sendControl(const std::string& name, DWORD control);

}  // namespace platform
