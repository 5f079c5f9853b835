/*
 * Takes events from the threads that bring them and hands them on from one thread of its own, so a
 * slow client does not hold up the host. queue() and takeNext() share events_ under lock_, and
 * waiting_ wakes run(). Derived classes call start() and stop() themselves, because the thread
 * uses their deliver(), which must exist for as long as it runs.
 */
#include "client/EventSink.h"

#include <objbase.h>

#include "framework/libraries/ServerGuids.h"
#include "framework/log/Logger.h"

namespace kiv {

HRESULT EventSink::QueryInterface(REFIID iid, void** object) {
  bool isOurs = iid == IID_IUnknown || iid == getServerGuids().eventSink;
  *object = isOurs ? this : nullptr;
  return isOurs ? S_OK : E_NOINTERFACE;
}

void EventSink::start() {
  thread_ = std::make_unique<Thread>([this](ThreadRun& run) { return this->run(run); });
  thread_->start();
}

void EventSink::stop(const char* name) {
  int code = guard([this] {
    // Cuts off the host first, so that nothing new comes in. The release must follow the request,
    // for the thread sleeps without a time limit.
    CoDisconnectObject(this, 0);
    thread_->requestStop();
    waiting_.release();
  });
  thread_.reset();
  if (code != ERROR_SUCCESS)
    log(category::kComClient, kLogDetail, [&] { return StringBuilder(name) << " exception=" << code; });
}

ClientEvent EventSink::copy(DWORD handle, LONG clientId, const BYTE* bytes, LONG size) {
  bool isEmpty = !bytes || size < 1;
  return {handle, clientId, isEmpty ? "" : std::string(bytes, bytes + size)};
}

HRESULT EventSink::queue(ClientEvent event) {
  guard([&] {
    {
      CriticalSectionLock lock(lock_);
      events_.push_back(std::move(event));
    }
    // Refused when a thousand wait already: the thread takes all that there are, so this one goes with them.
    waiting_.release();
  });
  return S_OK;
}

bool EventSink::takeNext(ClientEvent& event) {
  CriticalSectionLock lock(lock_);
  if (events_.empty()) return false;
  event = std::move(events_.front());
  events_.pop_front();
  return true;
}

DWORD EventSink::run(ThreadRun& run) {
  while (!run.isStopping()) {
    waiting_.acquire(INFINITE);
    // Empties the queue at each wake, in order, so an end comes after the events queued before it.
    // The guard keeps the thread alive when a client's function throws.
    for (ClientEvent event; !run.isStopping() && takeNext(event);)
      guard([&] { event.ended ? end(event) : deliver(event); });
  }
  return 0;
}

}  // namespace kiv
