#include "host/Service.h"

#include "framework/settings/Brand.h"
#include "framework/settings/Localize.h"
#include "framework/settings/LocalizedSettings.h"
#include "framework/threads/Thread.h"
#include "host/ClientConnection.h"
#include "host/ServerProcess.h"
#include "host/ServiceApi.h"
#include "host/SetupLog.h"

namespace kiv {
namespace {

constexpr DWORD kStopLimit = 10000, kJobLimit = 10 * 60'000;
constexpr DWORD kLook = 1000;

std::string getServiceName() {
  return Localize::getInstance().getLocalId() + "_device";
}

/// Whether the service was created, as the product remembers it.
class CreatedFlag {
public:
  bool get() {
    DWORD created = 0;
    settings_.getLongDefault("Settings\\", "ServiceCreated", created, 0, kProductKey);
    return created == 1;
  }
  void set(bool created) { settings_.setLong("Settings\\", "ServiceCreated", created, kProductKey); }

private:
  LocalizedSettings settings_;
};

class ServiceHandle {
public:
  explicit ServiceHandle(SC_HANDLE handle) : handle_(handle) {}
  ~ServiceHandle() {
    if (handle_) advapi::CloseServiceHandle(handle_);
  }
  ServiceHandle(const ServiceHandle&) = delete;
  ServiceHandle& operator=(const ServiceHandle&) = delete;
  operator SC_HANDLE() const { return handle_; }

private:
  SC_HANDLE handle_;
};

SC_HANDLE openManager() {
  return advapi::OpenSCManagerA(nullptr, "ServicesActive", SC_MANAGER_ALL_ACCESS);
}

/// Takes the last error; notes it, but for the one that is none.
int fail(const char* text, DWORD expected = 0) {
  DWORD code = GetLastError();
  if (code != expected) logCode(text, static_cast<int>(code));
  return static_cast<int>(code);
}

/// Answers 1460 when it still runs after its time.
int stop(SC_HANDLE service) {
  SERVICE_STATUS status{};
  DWORD start = GetTickCount();
  advapi::ControlService(service, SERVICE_CONTROL_STOP, &status);
  while (status.dwCurrentState != SERVICE_STOPPED) {
    Sleep(kLook);
    if (!advapi::QueryServiceStatus(service, &status)) return static_cast<int>(GetLastError());
    if (status.dwCurrentState != SERVICE_STOPPED && GetTickCount() - start > kStopLimit) return ERROR_TIMEOUT;
  }
  return ERROR_SUCCESS;
}

// What the service's main function and its handler have: the system calls them without an argument. They live as
// long as the process.
std::unique_ptr<Thread> server;
SERVICE_STATUS_HANDLE statusHandle;
SERVICE_STATUS status = {
    SERVICE_WIN32_OWN_PROCESS, SERVICE_STOPPED, SERVICE_ACCEPT_STOP | SERVICE_ACCEPT_SHUTDOWN, 0, 0, 0, 0};

void report(DWORD state) {
  status.dwCurrentState = state;
  advapi::SetServiceStatus(statusHandle, &status);
}

void WINAPI control(DWORD code) {
  if (code == SERVICE_CONTROL_STOP) {
    releaseServerProcess();
    report(SERVICE_STOP_PENDING);
    server->join(kStopLimit);
    report(SERVICE_STOPPED);
  } else if (code == SERVICE_CONTROL_SHUTDOWN) {
    // The computer goes off, or a host for all accounts takes this one's place. Who stops a host does not want to wait;
    // here what is being printed or scanned comes out whole, unless its program has stopped.
    const DWORD start = GetTickCount();
    while (ClientConnection::areJobsRunning() && GetTickCount() - start < kJobLimit) Sleep(kLook);
    // Clients who only listen would stay for ever. They soon find the next host.
    report(SERVICE_STOPPED);
  } else if (code == SERVICE_CONTROL_INTERROGATE) {
    report(SERVICE_RUNNING);
  }
}

void WINAPI serviceMain(DWORD, LPSTR*) {
  guard([] {
    statusHandle = advapi::RegisterServiceCtrlHandlerA(getServiceName().c_str(), control);
    if (statusHandle)
      report(SERVICE_RUNNING);
    else
      fail("ServiceMain() RegisterServiceCtrlHandler() error=");
  });
}

}  // namespace

int installComService() {
  ServiceHandle manager(openManager());
  if (!manager) return static_cast<int>(GetLastError());
  CreatedFlag flag;
  std::string name = getServiceName(), command = "\"" + getModulePath(nullptr) + "\" -service";
  // It may be remembered and gone all the same, when the disk was full or the power went just then.
  if (flag.get() && ServiceHandle(advapi::OpenServiceA(manager, name.c_str(), SERVICE_QUERY_STATUS)))
    return ERROR_SUCCESS;
  ServiceHandle service(advapi::CreateServiceA(manager, name.c_str(), name.c_str(), SERVICE_ALL_ACCESS,
                                               SERVICE_WIN32_OWN_PROCESS | SERVICE_INTERACTIVE_PROCESS,
                                               SERVICE_DEMAND_START, SERVICE_ERROR_NORMAL, command.c_str(),
                                               nullptr, nullptr, nullptr, nullptr, nullptr));
  if (!service) return fail("::InstallCOMService() CreateService() error=", ERROR_SERVICE_EXISTS);
  flag.set(true);
  return ERROR_SUCCESS;
}

int uninstallComService() {
  ServiceHandle manager(openManager());
  ServiceHandle service(advapi::OpenServiceA(manager, getServiceName().c_str(), SERVICE_ALL_ACCESS));
  if (!service) return fail("::UninstallCOMService() OpenService() error=");
  int code = stop(service);
  if (!advapi::DeleteService(service))
    code = fail("::UninstallCOMService() DeleteService() error=", ERROR_SERVICE_MARKED_FOR_DELETE);
  CreatedFlag().set(false);
  return code;
}

int runService() {
  // The service's own reference, before there are others: a short first client would end it for good.
  addRefServerProcess();
  server = std::make_unique<Thread>([](ThreadRun&) { return serverMain(); });
  server->start();
  std::string name = getServiceName();
  SERVICE_TABLE_ENTRYA table[] = {{name.data(), serviceMain}, {nullptr, nullptr}};
  if (advapi::StartServiceCtrlDispatcherA(table)) return ERROR_SUCCESS;
  int code = fail("::ComServiceStart() StartServiceCtrlDispatcher() error=");
  releaseServerProcess();
  return code;
}

}  // namespace kiv
