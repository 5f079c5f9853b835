/*
 * Tracks for each thread in which mode and how deeply it has joined, and for the process how many
 * multithreaded members there are. Nested calls change only the depth; the outermost pair changes
 * mode and count. When the last counted member leaves, the exports are disconnected and the links
 * hung up.
 */
#include "platform/com/Apartment.h"

#include "platform/base/Immortal.h"
#include "platform/base/ThreadEnd.h"
#include "platform/com/Export.h"
#include "platform/com/Link.h"

namespace platform {
namespace {

enum class Mode { kNone, kSingle, kMultiple };

struct Membership {
  Mode mode = Mode::kNone;
  unsigned depth = 0;
  bool isServer = false;
};
thread_local Membership membership;
const AtThreadEnd atThreadEnd([](DWORD) { membership = {}; });

/// The multithreaded threads that have joined by themselves. Each call of a client library joins and leaves, so
/// only the first and the last one take the lock: who comes when the last one leaves finds a new beginning.
struct Members {
  std::atomic<unsigned> count = 0;
  std::mutex mutex;

  // Adds only while the count is above the end. A failed exchange reloads the value, so the limit
  // is tested afresh: with the end at 1 and a step of -1, 2 becomes 1, but 1 stays and gives
  // false.
  bool changeUnless(unsigned end, int by) {
    unsigned now = count;
    while (now > end && !count.compare_exchange_weak(now, now + by)) {
    }
    return now > end;
  }
};
Members& members() {
  return immortal<Members>();
}

void join() {
  if (members().changeUnless(0, 1)) return;
  std::scoped_lock lock(members().mutex);
  ++members().count;
}

void leave() {
  if (members().changeUnless(1, -1)) return;
  std::vector<std::shared_ptr<Export>> exports;
  std::vector<std::shared_ptr<Link>> links;
  {
    std::scoped_lock lock(members().mutex);
    // Somebody may have joined without the lock since the check above, so the count decides again.
    if (--members().count > 0) return;
    exports = Export::list();
    links = Link::list();
  }
  // The lists were taken under the lock, so what a newcomer connects from now on is spared.
  for (auto& object : exports) object->disconnect();
  for (auto& link : links) link->hangUp();
}

}  // namespace

bool Apartment::isMember() {
  return membership.depth > 0;
}

bool Apartment::isMultithreaded() {
  return membership.mode == Mode::kMultiple;
}

void Apartment::joinAsServer() {
  // Skips join(), so serving threads are not counted.
  membership = {Mode::kMultiple, 1, true};
}

}  // namespace platform

using namespace platform;

HRESULT WINAPI CoInitializeEx(LPVOID, DWORD flags) {
  Mode mode = flags & COINIT_APARTMENTTHREADED ? Mode::kSingle : Mode::kMultiple;
  if (membership.depth && membership.mode != mode) return RPC_E_CHANGED_MODE;
  if (membership.depth++) return S_FALSE;
  membership.mode = mode;
  if (mode == Mode::kMultiple) join();
  return S_OK;
}

HRESULT WINAPI CoInitialize(LPVOID reserved) {
  return CoInitializeEx(reserved, COINIT_APARTMENTTHREADED);
}

void WINAPI CoUninitialize() {
  // The flag serves as the lowest depth: 1 for a serving thread, 0 for others. Surplus calls
  // change nothing.
  if (membership.depth == membership.isServer || --membership.depth > 0) return;
  if (std::exchange(membership.mode, Mode::kNone) == Mode::kMultiple) leave();
}

HRESULT WINAPI CoDisconnectObject(IUnknown* object, DWORD) {
  if (!object) return E_INVALIDARG;
  Ref<IUnknown> identity;
  if (FAILED(object->QueryInterface(IID_IUnknown, identity.outVoid()))) return E_INVALIDARG;
  for (auto& entry : Export::list(identity.get())) entry->disconnect();
  return S_OK;
}
