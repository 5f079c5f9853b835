#include "platform/services/ServiceManager.h"

#include <cerrno>
#include <memory>
#include <string>

#include "platform/base/Immortal.h"
#include "platform/include/windows.h"
#include "platform/services/Services.h"
#include "platform/sockets/Conversation.h"
#include "platform/sockets/Visitors.h"

namespace platform {
namespace {

constexpr size_t kLongestName = 256;

struct Call {
  Conversation caller;
  NoteStart* note;
};

/// Each has a thread, for a service may take long to start.
DWORD WINAPI serve(LPVOID given) {
  static Visitors& visitors = immortal<Visitors>();
  std::unique_ptr<Call> call(static_cast<Call*>(given));
  Conversation& caller = call->caller;
  const auto place = visitors.admit(caller.user());
  if (!place) return 0;
  if (auto name = caller.receive(Deadline(INFINITE), kLongestName)) {
    DWORD code = startServiceHere(*name);
    if (call->note) call->note(*name, code);
    caller.send({reinterpret_cast<char*>(&code), sizeof code});
  }
  return 0;
}

}  // namespace

Descriptor openServiceManager() {
  if (!Conversation::with(kServiceManager).isOpen()) return listenAs(kServiceManager);
  errno = EADDRINUSE;
  return Descriptor();
}

void manageServices(const Descriptor& calls, NoteStart* note) {
  for (;;) {
    std::unique_ptr<Call> call(new Call{acceptFrom(calls), note});
    if (!call->caller.isOpen()) continue;
    if (HANDLE thread = CreateThread(nullptr, 0, serve, call.get(), 0, nullptr)) {
      call.release();
      CloseHandle(thread);
    }
  }
}

}  // namespace platform
