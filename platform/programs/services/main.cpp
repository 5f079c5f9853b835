// services     starts this computer's services for all its users, with the rights of the administrator who runs it
//
// It stays in the foreground. Services live on without it, and without it each starts as a program of the user
// who needs it.

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <exception>
#include <memory>
#include <string>

#include "platform/base/Immortal.h"
#include "platform/base/Root.h"
#include "platform/services/Services.h"
#include "platform/sockets/Conversation.h"
#include "platform/sockets/Visitors.h"

using namespace platform;

namespace {

constexpr size_t kLongestName = 256;

/// A caller says a name and gets a code. Each has a thread, for a service may take long to start.
DWORD WINAPI serve(LPVOID given) {
  static Visitors& visitors = immortal<Visitors>();
  std::unique_ptr<Conversation> caller(static_cast<Conversation*>(given));
  const auto place = visitors.admit(caller->user());
  if (!place) return 0;
  if (auto name = caller->receive(Deadline(INFINITE), kLongestName)) {
    DWORD code = startServiceHere(*name);
    printf("%s: %s\n", name->c_str(), code ? ("not started, " + std::to_string(code)).c_str() : "runs");
    fflush(stdout);
    caller->send({reinterpret_cast<char*>(&code), sizeof code});
  }
  return 0;
}

int complain(const char* what) {
  fprintf(stderr, "services: %s\n", what);
  return 1;
}

}  // namespace

int main(int count, char**) try {
  if (count > 1)
    return puts("services: starts this computer's services for all its users. It takes no options."), 0;
  if (!isAdministrator()) return complain("only an administrator of this computer can run it");
  if (Conversation::with(kServiceManager).isOpen()) return complain("it runs already");
  Descriptor calls = listenAs(kServiceManager);
  if (!calls) return complain(strerror(errno));
  puts("ready");
  fflush(stdout);
  for (;;) {
    auto caller = std::make_unique<Conversation>(acceptFrom(calls));
    if (!caller->isOpen()) continue;
    if (HANDLE thread = CreateThread(nullptr, 0, serve, caller.get(), 0, nullptr)) {
      caller.release();
      CloseHandle(thread);
    }
  }
} catch (const std::exception& error) {
  return complain(error.what());
}
