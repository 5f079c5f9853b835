#include "host/EventClients.h"

#include "framework/base/Guarded.h"
#include "framework/log/Logger.h"

namespace kiv {
namespace {

using Outboxes = std::vector<std::shared_ptr<Outbox>>;

Guarded<Outboxes> outboxes;
Guarded<std::map<DWORD, Outbox::Scan>> scans;
std::atomic<DWORD> lastScan = 0;

void logDetail(std::invocable auto text) {
  log(category::kCOMServer, kLogDetail, text);
}

std::optional<std::string> copy(const BYTE* bytes, DWORD size) {
  return bytes ? std::optional(std::string(bytes, bytes + size)) : std::nullopt;
}

/// Nothing that goes wrong reaches the device's thread; the event is lost.
template <std::invocable<Outbox&> Post>
int post(LONG clientId, Post post) {
  guard([&] {
    for (const auto& outbox : outboxes.get())
      if (outbox->isFor(clientId)) return post(*outbox);
  });
  return 0;
}

}  // namespace

void EventClients::add(const std::shared_ptr<Outbox>& connection) {
  outboxes.change([&](Outboxes& all) { all.push_back(connection); });
}

void EventClients::remove(const std::shared_ptr<Outbox>& connection) {
  outboxes.change([&](Outboxes& all) { std::erase(all, connection); });
}

void EventClients::beginScan(DWORD scanner, LONG owner) {
  scans.change([=](auto& all) { all[scanner] = {++lastScan, owner}; });
}

void EventClients::endScan(DWORD scanner) {
  scans.change([=](auto& all) { all.erase(scanner); });
}

void EventClients::close() {
  for (const auto& outbox : outboxes.change([](Outboxes& all) { return std::exchange(all, {}); }))
    outbox->close();
}

int EventClients::onAlert(DWORD handle, const BYTE* alert, DWORD size, LONG clientId) {
  logDetail([&] {
    return StringBuilder("AlertCallback() handle=") << handle << " alert=" << toHexString(alert, size);
  });
  logDetail([&] { return StringBuilder("AlertClients::notify(), handle=") << handle; });
  return post(clientId, [&](Outbox& outbox) {
    outbox.post({EventKind::ALERT, clientId, handle, copy(alert, size)});
  });
}

int EventClients::onNotification(DWORD handle, DWORD category, DWORD id, const BYTE* data, DWORD size,
                                 LONG clientId) {
  logDetail([&] {
    return StringBuilder("NotificationCallback() handle=")
           << handle << " category=" << category << " id=" << id;
  });
  logDetail([&] { return StringBuilder("NotificationClients::notify(), handle=") << handle; });
  return post(clientId, [&](Outbox& outbox) {
    outbox.post({EventKind::NOTIFICATION, clientId, handle, copy(data, size), static_cast<LONG>(category),
                 static_cast<LONG>(id)});
  });
}

int EventClients::onAsyncData(LONG clientId, LONG value, DWORD handle, DWORD kind, const BYTE* data,
                              DWORD size) {
  logDetail([&] { return StringBuilder("AsyncDataCallback() handle=") << handle << " dataSize=" << size; });
  return post(clientId, [&](Outbox& outbox) {
    Outbox::Scan scan = scans.change([=](const auto& all) {
      auto found = all.find(handle);
      return found == all.end() ? Outbox::Scan() : found->second;
    });
    outbox.postScanData(
        {EventKind::SCAN_DATA, clientId, handle, copy(data, size), static_cast<LONG>(kind), value}, scan);
  });
}

int EventClients::onReport(LONG clientId, DWORD handle, const BYTE* report, DWORD size) {
  logDetail([&] {
    return StringBuilder("ReportCallback() handle=") << handle << " report=" << toHexString(report, size);
  });
  logDetail([&] { return StringBuilder("ReportClients::notify(), handle=") << handle; });
  return post(clientId, [&](Outbox& outbox) {
    outbox.post({EventKind::REPORT, clientId, handle, copy(report, size)});
  });
}

}  // namespace kiv
