#include "platform/services/ServiceKey.h"

#include "platform/base/Root.h"
#include "platform/registry/MachineKey.h"
#include "platform/services/ServiceState.h"

namespace platform {
namespace {

constexpr char kMark[] = "DeleteFlag";

std::string keyOf(const std::string& name) {
  return "SYSTEM\\CurrentControlSet\\Services\\" + name;
}

}  // namespace

bool isServiceName(std::string_view name) {
  constexpr size_t kLongest = 80;  // sockets cannot have longer ones
  constexpr std::string_view kNowhere("\\/\0", 3);
  return !name.empty() && name.size() <= kLongest && name.find_first_of(kNowhere) == name.npos &&
         name != "." && name != "..";
}

// The registry finds NAME\ as well, and then there would be two of that service.
DWORD findService(const std::string& name) {
  if (!isServiceName(name)) return ERROR_SERVICE_DOES_NOT_EXIST;
  MachineKey key(keyOf(name));
  // Other things than services have keys there too.
  if (key.text("ImagePath").empty()) return ERROR_SERVICE_DOES_NOT_EXIST;
  if (!key.number(kMark)) return ERROR_SUCCESS;
  if (readServiceState(name).dwCurrentState != SERVICE_STOPPED) return ERROR_SERVICE_MARKED_FOR_DELETE;
  if (isAdministrator()) deleteMachineKey(keyOf(name));
  return ERROR_SERVICE_DOES_NOT_EXIST;
}

std::string serviceCommand(const std::string& name) {
  return findService(name) == ERROR_SUCCESS ? MachineKey(keyOf(name)).text("ImagePath") : "";
}

DWORD createService(const std::string& name, const ServiceDescription& description) {
  DWORD found = findService(name);
  if (found != ERROR_SERVICE_DOES_NOT_EXIST) return found ? found : ERROR_SERVICE_EXISTS;
  return MachineKey::create(keyOf(name))
      .set("Type", description.type)
      .set("Start", description.start)
      .set("ErrorControl", description.errorControl)
      .set("DisplayName", description.displayName)
      .set("ObjectName", "LocalSystem")
      .set("ImagePath", description.commandLine)
      .code();
}

DWORD deleteService(const std::string& name) {
  DWORD found = findService(name);
  if (found) return ERROR_SERVICE_MARKED_FOR_DELETE;  // the caller has it open, so it was there
  if (readServiceState(name).dwCurrentState == SERVICE_STOPPED) return deleteMachineKey(keyOf(name));
  return MachineKey::create(keyOf(name)).set(kMark, 1).code();
}

}  // namespace platform
