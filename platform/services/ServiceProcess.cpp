#include "platform/services/ServiceProcess.h"

#include <fcntl.h>
#include <sys/eventfd.h>

#include <cstdio>
#include <cstdlib>

#include "platform/base/Entry.h"
#include "platform/base/FileLock.h"
#include "platform/base/LastError.h"
#include "platform/services/ServiceControl.h"
#include "platform/services/ServiceState.h"
#include "platform/services/Services.h"

namespace platform {
namespace {

constexpr char kVariable[] = "WINSERVICE";
constexpr DWORD kLook = 1000;

}  // namespace

std::string ServiceProcess::variable(const std::string& name, int state, int controls) {
  return std::string(kVariable) + "=" + std::to_string(state) + " " + std::to_string(controls) + " " + name;
}

ServiceProcess::ServiceProcess(std::string name, int state, int controls)
    : name_(std::move(name)),
      state_(state),
      controls_(controls),
      changed_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {}

// Made when the library is loaded, before this process can start children of its own.
[[maybe_unused]] static ServiceProcess* const atLoad = ServiceProcess::instance();

ServiceProcess* ServiceProcess::instance() {
  static ServiceProcess* const made = []() -> ServiceProcess* {
    const char* given = std::getenv(kVariable);
    int state = -1, controls = -1, nameAt = 0;
    bool isService = given && std::sscanf(given, "%d %d %n", &state, &controls, &nameAt) == 2 && nameAt > 0;
    std::string name = isService ? given + nameAt : "";
    unsetenv(kVariable);
    // A program in between may have closed them; then the numbers will soon be other files'.
    for (int file : {state, controls})
      if (!isService || fcntl(file, F_SETFD, FD_CLOEXEC) != 0) return nullptr;
    return new ServiceProcess(name, state, controls);
  }();
  return made;
}

DWORD WINAPI ServiceProcess::callMain(LPVOID given) {
  auto& self = *static_cast<ServiceProcess*>(given);
  LPSTR words[] = {self.name_.data(), nullptr};
  enter(self.main_, 1, words);
  // One that returns without having reported anything has failed.
  if (self.current_ == SERVICE_START_PENDING)
    self.report({SERVICE_WIN32_OWN_PROCESS, SERVICE_STOPPED, 0, ERROR_SERVICE_REQUEST_TIMEOUT, 0, 0, 0});
  return 0;
}

bool ServiceProcess::run(LPSERVICE_MAIN_FUNCTIONA main) {
  if (main_ || !main) return false;
  main_ = main;
  HANDLE thread = CreateThread(nullptr, 0, callMain, this, 0, nullptr);
  if (!thread) return false;
  CloseHandle(thread);
  bool mayGiveWay = !isAdministrator();
  const Descriptor news = mayGiveWay ? watchServices() : Descriptor();
  if (mayGiveWay) isManagerSilent_ = Conversation::with(kServiceManager).isOpen();
  while (current_ != SERVICE_STOPPED) {
    if (mayGiveWay && isInTheWay()) {
      mayGiveWay = false;
      enter(handler_.load(),
            accepted_ & SERVICE_ACCEPT_SHUTDOWN ? SERVICE_CONTROL_SHUTDOWN : SERVICE_CONTROL_STOP);
      continue;
    }
    std::vector<int> files{changed_};
    // Who calls before the service has started waits for it.
    if (current_ != SERVICE_START_PENDING) {
      for (const Caller& caller : callers_) files.push_back(caller.conversation.file());
      files.push_back(controls_);
    }
    const size_t others = files.size();
    files.push_back(news);
    const size_t ready = waitForInput(files, Deadline(mayGiveWay && !news ? kLook : INFINITE));
    if (eventfd_t count; ready == 0)
      eventfd_read(changed_, &count);
    else if (ready >= others)
      skipNews(news);
    else if (ready <= callers_.size())
      serve(ready - 1);
    else
      welcome(acceptFrom(controls_));
  }
  callers_.clear();
  // From here on another process may be the service.
  controls_ = Descriptor();
  lockBytes(state_, F_UNLCK);
  return true;
}

bool ServiceProcess::report(const SERVICE_STATUS& status) {
  if (!writeServiceState(state_, status)) return false;
  accepted_ = status.dwControlsAccepted;
  current_ = status.dwCurrentState;
  return eventfd_write(changed_, 1) == 0;
}

void ServiceProcess::welcome(Conversation caller) {
  if (!caller.isOpen()) return;
  if (auto place = visitors_.admit(caller.user())) callers_.push_back({std::move(caller), std::move(place)});
}

void ServiceProcess::serve(size_t index) {
  Conversation caller = std::move(callers_[index].conversation);
  callers_.erase(callers_.begin() + static_cast<ptrdiff_t>(index));
  auto request = caller.receive(Deadline(0), sizeof(DWORD));  // a control comes in one piece
  if (!request || request->size() != sizeof(DWORD)) return;
  DWORD control = *reinterpret_cast<const DWORD*>(request->data());
  ControlAnswer answer{ERROR_SUCCESS, {}};
  LPHANDLER_FUNCTION handler = handler_;
  if (!mayControl(caller, control))
    answer.code = ERROR_ACCESS_DENIED;
  else if (control != kIsStarted && handler)
    enter(handler, control);
  if (pread(state_, &answer.status, sizeof answer.status, 0) < 0) answer.code = ERROR_INTERNAL_ERROR;
  caller.send({reinterpret_cast<char*>(&answer), sizeof answer});
}

bool ServiceProcess::isInTheWay() const {
  return current_ == SERVICE_RUNNING && handler_ &&
         (isServedForAll(name_) || (!isManagerSilent_ && Conversation::with(kServiceManager).isOpen()));
}

bool ServiceProcess::mayControl(const Conversation& caller, DWORD control) const {
  return control == kIsStarted || control == SERVICE_CONTROL_INTERROGATE || caller.isTrusted();
}

}  // namespace platform

using namespace platform;

// One program, one service: as documented for such a program, the name in the table does not matter.
BOOL WINAPI StartServiceCtrlDispatcherA(const SERVICE_TABLE_ENTRYA* table) {
  if (!table || !table->lpServiceProc) return fail(ERROR_INVALID_PARAMETER);
  ServiceProcess* process = ServiceProcess::instance();
  if (!process) return fail(ERROR_FAILED_SERVICE_CONTROLLER_CONNECT);
  return process->run(table->lpServiceProc) ? TRUE : fail(ERROR_SERVICE_ALREADY_RUNNING);
}

SERVICE_STATUS_HANDLE WINAPI RegisterServiceCtrlHandlerA(LPCSTR, LPHANDLER_FUNCTION handler) {
  ServiceProcess* process = ServiceProcess::instance();
  if (!process) return fail<SERVICE_STATUS_HANDLE>(ERROR_FAILED_SERVICE_CONTROLLER_CONNECT);
  process->setHandler(handler);
  return reinterpret_cast<SERVICE_STATUS_HANDLE>(process);
}

BOOL WINAPI SetServiceStatus(SERVICE_STATUS_HANDLE service, LPSERVICE_STATUS status) {
  ServiceProcess* process = ServiceProcess::instance();
  if (!service || reinterpret_cast<ServiceProcess*>(service) != process) return fail(ERROR_INVALID_HANDLE);
  if (!status || status->dwCurrentState < SERVICE_STOPPED || status->dwCurrentState > SERVICE_RUNNING)
    return fail(ERROR_INVALID_PARAMETER);
  return process->report(*status) ? TRUE : fail(ERROR_INVALID_HANDLE);
}
