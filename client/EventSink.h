#pragma once
#include <deque>
#include <map>

#include "api/IKiv.h"
#include "framework/base/Guarded.h"
#include "framework/base/Singleton.h"
#include "framework/threads/Semaphore.h"
#include "framework/threads/Thread.h"

namespace kiv {

/// Something that happened at a device, on its way to the client's function.
struct ClientEvent {
  DWORD handle;
  LONG clientId;
  std::string bytes;
  // A notification's category and id, or the kind and the value of scan data.
  LONG kind = 0;
  LONG value = 0;

  const BYTE* data() const { return reinterpret_cast<const BYTE*>(bytes.data()); }
  DWORD size() const { return static_cast<DWORD>(bytes.size()); }
};

/// What the host calls when something happens; there is one for each kind of event. It only queues the event,
/// so that the host goes on; a thread of its own calls the client's functions, one event after the other. A
/// client may call the system from there, or register for more.
///
/// An event of another kind is accepted and forgotten.
class EventSink : public IEvents {
public:
  EventSink(const EventSink&) = delete;
  EventSink& operator=(const EventSink&) = delete;

  HRESULT QueryInterface(REFIID iid, void** object) override;
  // It lives until the library stops, whoever refers to it.
  ULONG AddRef() override { return 1; }
  ULONG Release() override { return 1; }

#define KIV_METHOD(method, ...)                                 \
  HRESULT method(KIV_LIST(KIV_UNNAMED, __VA_ARGS__)) override { \
    return S_OK;                                                \
  }
#define KIV_UNNAMED(argument) api::argument::Type
  KIV_EVENTS(KIV_METHOD)
#undef KIV_UNNAMED
#undef KIV_METHOD

protected:
  EventSink() = default;
  ~EventSink() = default;

  void start();
  /// Takes the sink from the host, waits for the client's function, and drops what still waits. `name` is for
  /// the log.
  void stop(const char* name);
  /// Answers S_OK: the host would try again otherwise.
  HRESULT queue(ClientEvent event);
  static ClientEvent copy(DWORD handle, LONG clientId, const BYTE* bytes, LONG size);

private:
  virtual void deliver(const ClientEvent& event) = 0;
  DWORD run(ThreadRun& run);
  bool takeNext(ClientEvent& event);

  Semaphore waiting_{0, 1000};
  CriticalSection lock_;
  std::deque<ClientEvent> events_ GUARDED_BY(lock_);
  std::unique_ptr<Thread> thread_;
};

/// A sink with the functions that the clients of this process have registered, by client and device.
template <class Callback>
class EventHandler : public EventSink {
public:
  /// Replaces an earlier one.
  void registerCallback(LONG clientId, DWORD handle, Callback* callback) {
    callbacks_.change([&](auto& all) { all[{clientId, handle}] = callback; });
  }
  void unregisterCallback(LONG clientId, DWORD handle) {
    callbacks_.change([&](auto& all) { all.erase({clientId, handle}); });
  }

protected:
  /// Null when nobody wants the event.
  Callback* find(const ClientEvent& event) {
    return callbacks_.change([&](const auto& all) -> Callback* {
      auto callback = all.find({event.clientId, event.handle});
      return callback == all.end() ? nullptr : callback->second;
    });
  }

private:
  Guarded<std::map<std::pair<LONG, DWORD>, Callback*>> callbacks_;
};

}  // namespace kiv
