#include "platform/services/Services.h"

#include <system_error>

#include "platform/base/FileLock.h"
#include "platform/base/LastError.h"
#include "platform/base/Root.h"
#include "platform/services/ServiceControl.h"
#include "platform/services/ServiceKey.h"
#include "platform/services/ServiceProcess.h"
#include "platform/services/ServiceState.h"
#include "platform/text/CodePage.h"
#include "platform/threads/Background.h"

namespace platform {

std::string servicePath(const char* folder, const std::string& name, uid_t starter) {
  std::string path = std::string("services/") + folder + '/' + toUtf8(foldCase(name));
  return isAdministrator(starter) ? path : path + '~' + std::to_string(starter);
}

// Answers a code; 1056 when there is a process already, whatever it is just doing.
static DWORD begin(const std::string& name) {
  FolderLock alone("services/state/");
  if (readServiceState(name).dwCurrentState != SERVICE_STOPPED) return ERROR_SERVICE_ALREADY_RUNNING;
  Command command = findProgram(serviceCommand(name), root());
  if (command.file.empty()) return ERROR_FILE_NOT_FOUND;
  try {
    // Both are there before the process is: whoever calls from now on is answered when the service has started, or
    // learns that it has ended.
    Descriptor state = newServiceState(name), controls = listenAs(servicePath("control", name));
    if (!state || !controls) return codeOfErrno(errno);
    letRun(startInBackground(command, {ServiceProcess::variable(name, state, controls)}, {state, controls}));
  } catch (const std::system_error& failure) {
    return codeOfErrno(failure.code().value());
  }
  return ERROR_SUCCESS;
}

/// Ordinary users' own ones give way to an administrator's, each when it has finished what it does. Two at one device
/// would mix their documents. Who keeps his for spite only costs the others this start.
static void waitForOthers(const std::string& name, const Deadline& deadline) {
  constexpr DWORD kLook = 1000;
  const Descriptor news = watchServices();
  while (isServedForOne(name) && !deadline.passed()) {
    waitForInput({news}, Deadline(kLook));
    skipNews(news);
  }
}

DWORD startServiceHere(const std::string& name) {
  for (Deadline deadline(kServicePatience);;) {
    if (DWORD code = findService(name)) return code;
    // Whoever finds ours running waits for nobody, so the others must have finished before. They leave by themselves
    // when there is a manager; without one only ours makes them.
    if (isAdministrator() && Conversation::with(kServiceManager).isOpen()) waitForOthers(name, deadline);
    DWORD begun = begin(name);
    if (begun && begun != ERROR_SERVICE_ALREADY_RUNNING) return begun;
    DWORD code = sendControl(name, kIsStarted).code;
    if (!begun && !code && isAdministrator()) waitForOthers(name, deadline);
    if (code != ERROR_SERVICE_NOT_ACTIVE) return code;
    // Ours has ended at once. Another one was just about to stop, and then it is time for a new one.
    if (!begun || deadline.passed()) return ERROR_SERVICE_REQUEST_TIMEOUT;
  }
}

DWORD startService(const std::string& name) {
  // Without its answer the service may still be on its way: that one is found then, not started again.
  if (auto manager = Conversation::with(kServiceManager); manager.isOpen()) {
    manager.send(name);
    auto code = manager.receive(Deadline(2 * kServicePatience), sizeof(DWORD));
    if (code && code->size() == sizeof(DWORD)) return *reinterpret_cast<const DWORD*>(code->data());
  }
  return startServiceHere(name);
}

}  // namespace platform
