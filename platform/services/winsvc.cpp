#include "platform/include/winsvc.h"

#include <cstring>

#include "platform/base/Object.h"
#include "platform/base/Root.h"
#include "platform/services/ServiceControl.h"
#include "platform/services/ServiceKey.h"
#include "platform/services/ServiceState.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

struct ServiceManager : Object {};

struct Service : Object {
  Service(std::string name, bool mayChange) : name(std::move(name)), mayChange(mayChange) {}
  const std::string name;
  const bool mayChange;
};

// Who may only look needs no special rights.
bool asksToChange(DWORD access, DWORD toLook) {
  constexpr DWORD kRead = 0x20000 | GENERIC_READ;
  return (access & ~(toLook | kRead)) != 0;
}

SC_HANDLE open(LPCSTR name, DWORD access) {
  constexpr DWORD kToLook = 0x8D;  // configuration, status, dependents, interrogate
  return static_cast<SC_HANDLE>(publish(std::make_shared<Service>(name, asksToChange(access, kToLook))));
}

// With a service's handle and, when it is to be changed, the right to do so.
template <class Call>
BOOL onService(SC_HANDLE handle, bool toChange, Call call) {
  auto service = find<Service>(handle);
  if (!service) return FALSE;
  DWORD code = toChange && !service->mayChange ? ERROR_ACCESS_DENIED : call(service->name);
  return code ? fail(code) : TRUE;
}

}  // namespace

SC_HANDLE WINAPI OpenSCManagerA(LPCSTR machine, LPCSTR database, DWORD access) {
  constexpr DWORD kToLook = 0x15;  // connect, enumerate, ask for the lock
  if (machine && *machine) return fail<SC_HANDLE>(RPC_S_SERVER_UNAVAILABLE);
  if (database && foldCase(std::string_view(database)) != "servicesactive")
    return fail<SC_HANDLE>(ERROR_DATABASE_DOES_NOT_EXIST);
  if (asksToChange(access, kToLook) && !isAdministrator()) return fail<SC_HANDLE>(ERROR_ACCESS_DENIED);
  return static_cast<SC_HANDLE>(publish(std::make_shared<ServiceManager>()));
}

SC_HANDLE WINAPI CreateServiceA(SC_HANDLE manager, LPCSTR name, LPCSTR displayName, DWORD access, DWORD type,
                                DWORD start, DWORD errorControl, LPCSTR commandLine, LPCSTR loadGroup,
                                LPDWORD tag, LPCSTR dependencies, LPCSTR account, LPCSTR password) {
  if (!find<ServiceManager>(manager)) return nullptr;
  if (!isServiceName(name ? name : "")) return fail<SC_HANDLE>(ERROR_INVALID_NAME);
  if (!commandLine || !*commandLine) return fail<SC_HANDLE>(ERROR_INVALID_PARAMETER);
  if (loadGroup || tag || dependencies || account || password) return fail<SC_HANDLE>(ERROR_NOT_SUPPORTED);
  if (!isAdministrator()) return fail<SC_HANDLE>(ERROR_ACCESS_DENIED);
  DWORD code =
      createService(name, {displayName ? displayName : name, type, start, errorControl, commandLine});
  return code ? fail<SC_HANDLE>(code) : open(name, access);
}

SC_HANDLE WINAPI OpenServiceA(SC_HANDLE manager, LPCSTR name, DWORD access) {
  if (!find<ServiceManager>(manager)) return nullptr;
  if (!isServiceName(name ? name : "")) return fail<SC_HANDLE>(ERROR_INVALID_NAME);
  DWORD code = findService(name);
  if (code == ERROR_SERVICE_DOES_NOT_EXIST) return fail<SC_HANDLE>(code);
  SC_HANDLE handle = open(name, access);
  if (isAdministrator() || !find<Service>(handle)->mayChange) return handle;
  CloseHandle(handle);
  return fail<SC_HANDLE>(ERROR_ACCESS_DENIED);
}

BOOL WINAPI ControlService(SC_HANDLE handle, DWORD control, LPSERVICE_STATUS status) {
  if (!status || control == kIsStarted) return fail(ERROR_INVALID_PARAMETER);
  return onService(handle, control != SERVICE_CONTROL_INTERROGATE, [&](const std::string& name) {
    ControlAnswer answer = sendControl(name, control);
    *status = answer.code ? readServiceState(name) : answer.status;
    return answer.code;
  });
}

BOOL WINAPI QueryServiceStatus(SC_HANDLE handle, LPSERVICE_STATUS status) {
  if (!status) return fail(ERROR_INVALID_PARAMETER);
  return onService(handle, false, [&](const std::string& name) {
    *status = readServiceState(name);
    return ERROR_SUCCESS;
  });
}

BOOL WINAPI DeleteService(SC_HANDLE handle) {
  return onService(handle, true, deleteService);
}

BOOL WINAPI CloseServiceHandle(SC_HANDLE handle) {
  return findObject(handle) ? CloseHandle(handle) : fail(ERROR_INVALID_HANDLE);
}
