#pragma once
#include <atomic>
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
  // Not 0 in the mark that ends this registration, behind its last event.
  DWORD ended = 0;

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
  virtual void end(const ClientEvent& mark) = 0;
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
    callbacks_.change([&](Callbacks& all) { all[{clientId, handle}] = {callback, ++last_}; });
  }
  void unregisterCallback(LONG clientId, DWORD handle) {
    callbacks_.change([&](Callbacks& all) { all.erase({clientId, handle}); });
  }

  // The host has sent the last event when an unregistration is answered, but here some may still wait. So the
  // registration that there was before that call ends behind them.

  /// 0 when there is none.
  DWORD getRegistration(LONG clientId, DWORD handle) { return get(clientId, handle).number; }
  void endRegistration(LONG clientId, DWORD handle, DWORD number) {
    if (number != 0) queue({.handle = handle, .clientId = clientId, .bytes = "", .ended = number});
  }

protected:
  /// Null when nobody wants the event.
  Callback* find(const ClientEvent& event) { return get(event.clientId, event.handle).callback; }

private:
  struct Registration {
    Callback* callback = nullptr;
    DWORD number = 0;  // of its own: a client may register anew while an earlier one ends
  };
  using Callbacks = std::map<std::pair<LONG, DWORD>, Registration>;

  Registration get(LONG clientId, DWORD handle) {
    return callbacks_.change([&](const Callbacks& all) {
      auto found = all.find({clientId, handle});
      return found == all.end() ? Registration() : found->second;
    });
  }
  void end(const ClientEvent& mark) override {
    callbacks_.change([&](Callbacks& all) {
      auto found = all.find({mark.clientId, mark.handle});
      if (found != all.end() && found->second.number == mark.ended) all.erase(found);
    });
  }

  Guarded<Callbacks> callbacks_;
  std::atomic<DWORD> last_ = 0;
};

}  // namespace kiv
