#include "platform/com/Launch.h"

#include <poll.h>
#include <sys/inotify.h>

#include "platform/com/ClassNames.h"
#include "platform/com/ClassSocket.h"
#include "platform/com/Rights.h"
#include "platform/include/objbase.h"
#include "platform/laws/Clock.h"
#include "platform/laws/Descriptor.h"
#include "platform/laws/Root.h"
#include "platform/services/Services.h"

namespace platform {
namespace {

constexpr DWORD kPatience = 30000;

class Handle {
public:
  explicit Handle(HANDLE handle = nullptr) : handle_(handle) {}
  Handle(Handle&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  ~Handle() {
    if (handle_) CloseHandle(handle_);
  }
  operator HANDLE() const { return handle_; }

private:
  HANDLE handle_;
};

/// One launch of a class at a time, whoever does it.
class Turn {
public:
  explicit Turn(REFCLSID clsid) {
    SECURITY_DESCRIPTOR everyone;
    InitializeSecurityDescriptor(&everyone, SECURITY_DESCRIPTOR_REVISION);
    SetSecurityDescriptorDacl(&everyone, TRUE, nullptr, FALSE);
    SECURITY_ATTRIBUTES attributes{sizeof attributes, &everyone, FALSE};
    mutex_ = CreateMutexA(&attributes, FALSE, ("launch " + textOf(clsid)).c_str());
    DWORD answer = mutex_ ? WaitForSingleObject(mutex_, kPatience) : WAIT_FAILED;
    isMine_ = answer == WAIT_OBJECT_0 || answer == WAIT_ABANDONED;
  }
  ~Turn() {
    if (isMine_) ReleaseMutex(mutex_);
    if (mutex_) CloseHandle(mutex_);
  }
  explicit operator bool() const { return isMine_; }

private:
  HANDLE mutex_;
  bool isMine_;
};

/// Starts what is registered. A service is running then; of another server its process, which may still fail.
HRESULT start(REFCLSID clsid, HANDLE& process) {
  std::string key = "CLSID\\" + textOf(clsid), line = classText(key + "\\LocalServer32");
  std::string service = classText("AppId\\" + classText(key, "AppId"), "LocalService");
  if (line.empty() && service.empty()) return REGDB_E_CLASSNOTREG;
  if (line.empty()) return startService(service) == ERROR_SUCCESS ? S_OK : CO_E_SERVER_EXEC_FAILURE;
  line += " -Embedding";
  STARTUPINFOA startup{};
  startup.cb = sizeof startup;
  PROCESS_INFORMATION started;
  if (!CreateProcessA(nullptr, line.data(), nullptr, nullptr, FALSE, DETACHED_PROCESS, nullptr, nullptr,
                      &startup, &started))
    return CO_E_SERVER_EXEC_FAILURE;
  CloseHandle(started.hThread);
  process = started.hProcess;
  return S_OK;
}

}  // namespace

bool isNobody(HRESULT code) {
  return code == HRESULT_FROM_WIN32(RPC_S_SERVER_UNAVAILABLE) ||
         code == HRESULT_FROM_WIN32(RPC_S_CALL_FAILED) || code == CO_E_SERVER_STOPPING;
}

HRESULT launchServer(REFCLSID clsid, const std::function<HRESULT()>& ask) {
  Turn turn(clsid);
  HRESULT code = ask();
  if (!isNobody(code)) return code;
  if (!turn) return CO_E_SERVER_EXEC_FAILURE;
  if (!mayStartClass(clsid, geteuid(), false)) return E_ACCESSDENIED;
  // Looked at from before the start, so that no new name is missed.
  Descriptor names(inotify_init1(IN_CLOEXEC | IN_NONBLOCK));
  inotify_add_watch(names, runPath("com/").c_str(), IN_MOVED_TO);
  HANDLE started = nullptr;
  if (HRESULT failure = start(clsid, started); FAILED(failure)) return failure;
  Handle process(started);
  for (Deadline deadline(kPatience); !deadline.passed();) {
    bool hasEnded = process && WaitForSingleObject(process, 0) == WAIT_OBJECT_0;
    if (code = ask(); !isNobody(code)) return code;
    if (hasEnded) break;
    constexpr int kLookAtProcess = 20;
    pollfd change{names, POLLIN, 0};
    poll(&change, 1, kLookAtProcess);
    for (char events[4096]; read(names, events, sizeof events) > 0;) {
    }
  }
  return CO_E_SERVER_EXEC_FAILURE;
}

HRESULT launchServer(REFCLSID clsid) {
  return launchServer(clsid, [&] {
    return connectToClass(root(), clsid) ? S_OK : HRESULT_FROM_WIN32(RPC_S_SERVER_UNAVAILABLE);
  });
}

}  // namespace platform
