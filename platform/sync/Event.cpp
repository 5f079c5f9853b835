/*
 * Creates, opens, sets and resets events. An unnamed one keeps its flag in memory under the wait
 * lock, while a named one is a NamedEvent, whose overrides SetEvent and ResetEvent reach through
 * the same virtual calls.
 */
#include "platform/sync/Event.h"

#include "platform/sync/Named.h"
#include "platform/sync/NamedEvent.h"

namespace platform {

void Event::set() {
  auto lock = lockWaits();
  signalled_ = true;
  serveWaiters();
}

void Event::reset() {
  auto lock = lockWaits();
  signalled_ = false;
}

DWORD Event::take(DWORD) {
  // An event that is not reset by hand lets one waiter through: its taking clears the flag for the
  // next.
  if (!manualReset_) signalled_ = false;
  return WAIT_OBJECT_0;
}

}  // namespace platform

using namespace platform;

HANDLE WINAPI CreateEventA(LPSECURITY_ATTRIBUTES security, BOOL manualReset, BOOL initialState, LPCSTR name) {
  if (!name || !*name) return publish(std::make_shared<Event>(manualReset, initialState));
  return createNamed(name, Kind::kEvent, security, [&](std::unique_ptr<NamedFile> file) {
    return std::make_shared<NamedEvent>(std::move(file), manualReset, initialState);
  });
}

HANDLE WINAPI OpenEventA(DWORD, BOOL, LPCSTR name) {
  if (!name) return fail<HANDLE>(ERROR_INVALID_PARAMETER);
  return openNamed(name, Kind::kEvent, [](std::unique_ptr<NamedFile> file) {
    // Read before the file is moved away. The initial state given below has no effect, as the file
    // is not new.
    bool manualReset = file->page().setting;
    return std::make_shared<NamedEvent>(std::move(file), manualReset, false);
  });
}

BOOL WINAPI SetEvent(HANDLE handle) {
  auto event = find<Event>(handle);
  if (event) event->set();
  return event != nullptr;
}

BOOL WINAPI ResetEvent(HANDLE handle) {
  auto event = find<Event>(handle);
  if (event) event->reset();
  return event != nullptr;
}
