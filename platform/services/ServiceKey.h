#pragma once
#include <string>
#include <string_view>

#include "platform/include/winsvc.h"

namespace platform {

// The database of services: a key for each. One that was deleted while it ran stays, marked, until it has stopped.

/// Whether a service can be called like that.
bool isServiceName(std::string_view name);
/// Answers a code: 1060 when there is no such service, 1072 when it is marked.
DWORD findService(const std::string& name);
/// Its command line; empty when there is no such service.
std::string serviceCommand(const std::string& name);

struct ServiceDescription {
  const char* displayName;
  DWORD type, start, errorControl;
  const char* commandLine;
};
DWORD createService(const std::string& name, const ServiceDescription& description);
DWORD deleteService(const std::string& name);

}  // namespace platform
