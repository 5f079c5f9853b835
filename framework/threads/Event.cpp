#include "framework/threads/Event.h"

#include <optional>

#include "framework/base/SharedAccess.h"

namespace kiv {

Event::Event(bool manualReset, bool signalled, const std::string& name, bool everyone) : name_(name) {
  std::optional<SharedAccess> access;
  if (everyone) access.emplace("Event::Event()", SourcePlace::here());
  handle_ = Handle(CreateEventA(access ? access->get() : nullptr, manualReset, signalled,
                                name.empty() ? nullptr : name.c_str()));
  if (!handle_) throwLastError("Event::createEvent() failed", SourcePlace());
}

Event::Event(Existing, const std::string& name)
    : name_(name), handle_(OpenEventA(EVENT_ALL_ACCESS, TRUE, name.c_str())) {
  if (!handle_) throwLastError("Event::openEvent() failed", SourcePlace());
}

void Event::set() {
  code_ = 0;
  signal();
}

void Event::set(int code) {
  code_ = code;
  setWithCode_ = true;
  signal();
}

void Event::signal() {
  // Once it is set this object may be gone: nothing of it is touched any more.
  if (!SetEvent(handle_.get())) fail("Event::set() failed");
}

void Event::reset() {
  setWithCode_ = false;
  code_ = 0;
  if (!ResetEvent(handle_.get())) fail("Event::reset() failed");
}

void Event::fail(const char* message) {
  code_ = GetLastError();
  throw Win32Exception(message, code_, SourcePlace::here());
}

bool Event::wait(DWORD milliseconds) {
  switch (WaitForSingleObject(handle_.get(), milliseconds)) {
    case WAIT_OBJECT_0:
      return !setWithCode_.exchange(false);
    case WAIT_FAILED:
      throwLastError("Event::wait() failed");
    default:
      return false;
  }
}

}  // namespace kiv
