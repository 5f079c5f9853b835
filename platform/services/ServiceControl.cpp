#include "platform/services/ServiceControl.h"

#include <cstring>

#include "platform/services/Services.h"

namespace platform {

ControlAnswer sendControl(const std::string& name, DWORD control) {
  Deadline deadline(kServicePatience);
  Conversation service;
  for (uid_t starter : serviceStarters())
    if (!service.isOpen()) service = Conversation::with(servicePath("control", name, starter));
  ControlAnswer answer{ERROR_SERVICE_NOT_ACTIVE, {}};
  if (!service.isOpen() || !service.send({reinterpret_cast<char*>(&control), sizeof control})) return answer;
  auto bytes = service.receive(deadline, sizeof answer);
  if (bytes && bytes->size() == sizeof answer)
    std::memcpy(&answer, bytes->data(), sizeof answer);
  else if (deadline.passed())
    answer.code = ERROR_SERVICE_REQUEST_TIMEOUT;
  return answer;
}

}  // namespace platform
