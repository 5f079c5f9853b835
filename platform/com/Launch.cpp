/*
 * Asks for the server of a class and starts one when nobody answers. Within its turn launchServer
 * asks, checks the right to start, starts the registered program or service, and asks again until
 * somebody answers, the program has ended or the time is up. The flag hasEnded brings the end of
 * the program from a callback to that loop. A started program finds a variable in its environment,
 * which limits how long it waits for a first client.
 */
#include "platform/com/Launch.h"

#include <poll.h>
#include <sys/inotify.h>

#include <atomic>
#include <cstdlib>
#include <memory>
#include <system_error>

#include "platform/base/Descriptor.h"
#include "platform/base/Root.h"
#include "platform/com/ClassNames.h"
#include "platform/com/ClassSocket.h"
#include "platform/com/Rights.h"
#include "platform/com/Turn.h"
#include "platform/include/objbase.h"
#include "platform/services/Services.h"
#include "platform/threads/Background.h"

namespace platform {
namespace {

constexpr DWORD kPatience = 30000;
constexpr char kVariable[] = "COM_LAUNCHED";

// Looked at when the library is loaded, and taken away from what this process may start.
const bool isLaunched = [] {
  bool isThere = std::getenv(kVariable);
  unsetenv(kVariable);
  return isThere;
}();

/// Starts what is registered. A service is running then; another server may still fail, and then it has ended.
HRESULT start(REFCLSID clsid, std::shared_ptr<std::atomic<bool>> hasEnded) {
  std::string key = "CLSID\\" + textOf(clsid), line = classText(key + "\\LocalServer32");
  std::string service = classText("AppId\\" + classText(key, "AppId"), "LocalService");
  if (line.empty() && service.empty()) return REGDB_E_CLASSNOTREG;
  // A service is used only when no program is registered; with both, the program wins.
  if (line.empty()) return startService(service) == ERROR_SUCCESS ? S_OK : CO_E_SERVER_EXEC_FAILURE;
  Command command = findProgram(line + " -Embedding", root());
  if (command.file.empty()) return CO_E_SERVER_EXEC_FAILURE;
  try {
    letRun(startInBackground(command, {std::string(kVariable) + "=1"}),
           [hasEnded](DWORD) { *hasEnded = true; });
    return S_OK;
  } catch (const std::system_error&) {
    return CO_E_SERVER_EXEC_FAILURE;
  }
}

}  // namespace

Deadline patienceWithClients() {
  return Deadline(isLaunched ? kPatience : INFINITE);
}

bool isNobody(HRESULT code) {
  return code == HRESULT_FROM_WIN32(RPC_S_SERVER_UNAVAILABLE) ||
         code == HRESULT_FROM_WIN32(RPC_S_CALL_FAILED) || code == CO_E_SERVER_STOPPING;
}

HRESULT launchServer(REFCLSID clsid, const std::function<HRESULT()>& ask) {
  Turn turn("launch", clsid);
  // Asked again within the turn, as whoever had it before may have started the server meanwhile.
  HRESULT code = ask();
  if (!isNobody(code)) return code;
  if (!mayStartClass(clsid, geteuid(), false)) return E_ACCESSDENIED;
  // Looked at from before the start, so that no new name is missed.
  Descriptor names(inotify_init1(IN_CLOEXEC | IN_NONBLOCK));
  inotify_add_watch(names, runPath("com/").c_str(), IN_MOVED_TO);
  auto hasEnded = std::make_shared<std::atomic<bool>>(false);
  if (HRESULT failure = start(clsid, hasEnded); FAILED(failure)) return failure;
  for (Deadline deadline(kPatience); !deadline.passed();) {
    // Read before asking, so that one more question follows the end of the program. Read
    // afterwards, a server that appeared between the two would be missed.
    bool isLast = *hasEnded;
    if (code = ask(); !isNobody(code)) return code;
    if (isLast) break;
    constexpr int kLookAtProcess = 20;
    pollfd change{names, POLLIN, 0};
    poll(&change, 1, kLookAtProcess);
    // Empties the queue, or the next poll would return at once; the descriptor does not block, so
    // the loop ends.
    for (char events[4096]; read(names, events, sizeof events) > 0;) {
    }
  }
  return CO_E_SERVER_EXEC_FAILURE;
}

HRESULT launchServer(REFCLSID clsid) {
  auto ask = [&] {
    return connectToClass(root(), clsid) ? S_OK : HRESULT_FROM_WIN32(RPC_S_SERVER_UNAVAILABLE);
  };
  if (hasUsers()) return launchServer(clsid, ask);
  return SUCCEEDED(ask()) ? S_OK : CO_E_SERVER_EXEC_FAILURE;
}

}  // namespace platform
