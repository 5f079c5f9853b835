#include "host/EventClients.h"

#include "framework/log/Logger.h"

namespace kiv {
namespace {

constexpr int kAttempts = 2;
constexpr DWORD kPause = 2000;

constexpr HRESULT kServerUnavailable = static_cast<HRESULT>(0x800706BA);
constexpr HRESULT kObjectDisconnected = static_cast<HRESULT>(0x80010108);

void logDetail(std::invocable auto text) {
  log(category::kCOMServer, kLogDetail, text);
}

/// What a method that has to get bytes is given when an event brings none.
constexpr BYTE kNothing = 0;

}  // namespace

EventClients EventClients::alerts, EventClients::notifications, EventClients::asyncData,
    EventClients::reports;

void EventClients::add(LONG clientId, DWORD handle, IUnknown* sink) {
  ComPointer<IEvents> added = ComPointer<IEvents>::share(static_cast<IEvents*>(sink)), old;
  CriticalSectionLock lock(lock_);
  Client& client = clients_[clientId];
  old = std::exchange(client.sink, added);
  client.devices.insert(handle);
}

void EventClients::addFirst(LONG clientId, DWORD handle, IUnknown* sink) {
  if (!find(clientId)) add(clientId, handle, sink);
}

void EventClients::remove(LONG clientId, DWORD handle) {
  Client gone;
  CriticalSectionLock lock(lock_);
  auto client = clients_.find(clientId);
  if (client == clients_.end()) return;
  client->second.devices.erase(handle);
  if (!client->second.devices.empty()) return;
  gone = std::move(client->second);
  clients_.erase(client);
}

void EventClients::clear() {
  std::map<LONG, Client> gone;
  CriticalSectionLock lock(lock_);
  gone.swap(clients_);
}

ComPointer<IEvents> EventClients::find(LONG clientId) {
  CriticalSectionLock lock(lock_);
  auto client = clients_.find(clientId);
  return client == clients_.end() ? ComPointer<IEvents>() : client->second.sink;
}

void EventClients::forget(LONG clientId, IEvents* sink) {
  Client gone;
  CriticalSectionLock lock(lock_);
  auto client = clients_.find(clientId);
  if (client == clients_.end() || client->second.sink.get() != sink) return;
  gone = std::move(client->second);
  clients_.erase(client);
}

template <class Send, class Describe>
void EventClients::notify(LONG clientId, Send send, Describe describe) {
  guard([&] {
    ComInitialize apartment;  // before the sink, which must go while the thread is in it
    ComPointer<IEvents> sink = find(clientId);
    if (!sink) return;
    bool isGone = true;
    for (int attempt = 0; attempt < kAttempts; ++attempt) {
      HRESULT result = send(*sink);
      if (SUCCEEDED(result)) return;
      const bool hasEnded = result == kServerUnavailable || result == kObjectDisconnected;
      isGone = isGone && hasEnded;
      logDetail([&] { return describe(result); });
      // Who has ended is not waited for: the thread may be that of another client's print job.
      if (!hasEnded) Sleep(kPause);
    }
    if (isGone) forget(clientId, sink.get());
  });
}

int EventClients::onAlert(DWORD handle, const BYTE* alert, DWORD size, LONG clientId) {
  logDetail([&] {
    return StringBuilder("AlertCallback() handle=") << handle << " alert=" << toHexString(alert, size);
  });
  logDetail([&] { return StringBuilder("AlertClients::notify(), handle=") << handle; });
  alerts.notify(
      clientId,
      [&](IEvents& client) { return client.onAlert(handle, alert, static_cast<LONG>(size), clientId); },
      [&](HRESULT) { return "IEvent::onAlert() failed, alert=" + toHexString(alert, size); });
  return 0;
}

int EventClients::onNotification(DWORD handle, DWORD category, DWORD id, const BYTE* data, DWORD size,
                                 LONG clientId) {
  logDetail([&] {
    return StringBuilder("NotificationCallback() handle=")
           << handle << " category=" << category << " id=" << id;
  });
  logDetail([&] { return StringBuilder("NotificationClients::notify(), handle=") << handle; });
  notifications.notify(
      clientId,
      [&](IEvents& client) {
        return client.onNotification(handle, static_cast<LONG>(category), static_cast<LONG>(id),
                                     data ? data : &kNothing, data ? static_cast<LONG>(size) : 0, clientId);
      },
      [&](HRESULT result) {
        return StringBuilder("IEvent::onNotification() failed, cat/id=")
               << category << "," << id << " failed, hr=" << result;
      });
  return 0;
}

int EventClients::onAsyncData(LONG clientId, LONG value, DWORD handle, DWORD kind, const BYTE* data,
                              DWORD size) {
  logDetail([&] { return StringBuilder("AsyncDataCallback() handle=") << handle << " dataSize=" << size; });
  asyncData.notify(
      clientId,
      [&](IEvents& client) {
        return client.onAsyncData(handle, static_cast<LONG>(kind), data, static_cast<LONG>(size), clientId,
                                  value);
      },
      [&](HRESULT result) { return StringBuilder("IEvent::onAsyncData() hr=") << result; });
  return 0;
}

int EventClients::onReport(LONG clientId, DWORD handle, const BYTE* report, DWORD size) {
  logDetail([&] {
    return StringBuilder("ReportCallback() handle=") << handle << " report=" << toHexString(report, size);
  });
  logDetail([&] { return StringBuilder("ReportClients::notify(), handle=") << handle; });
  reports.notify(
      clientId,
      [&](IEvents& client) { return client.onReport(clientId, handle, report, static_cast<LONG>(size)); },
      [&](HRESULT result) {
        return StringBuilder("IEvent::onReport() report=")
               << toHexString(report, size) << " hr=" << StringBuilder(static_cast<DWORD>(result), 16).str();
      });
  return 0;
}

}  // namespace kiv
