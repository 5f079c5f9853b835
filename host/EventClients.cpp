#include "host/EventClients.h"

#include "framework/base/Guarded.h"
#include "framework/log/Logger.h"

namespace kiv {
namespace {

using Outboxes = std::vector<std::shared_ptr<Outbox>>;

Guarded<Outboxes> outboxes;
Guarded<std::map<DWORD, Outbox::Scan>> scans;
std::atomic<DWORD> lastScan = 0;

/// The start of a scan, while it is under way.
class Start {
public:
  explicit Start(DWORD scanner) {
    underWay_.change([&](Starts& all) { all.emplace(scanner, isOver_); });
  }
  ~Start() {
    underWay_.change(
        [&](Starts& all) { std::erase_if(all, [&](auto& start) { return start.second == isOver_; }); });
    isOver_->set();
  }
  Start(const Start&) = delete;

  /// A scanner may be quicker than the call that starts it, whose answer tells whose scan it is.
  static void waitForAll(DWORD scanner) {
    constexpr DWORD kPatience = 1000;
    const Starts all = underWay_.get();
    for (auto [start, end] = all.equal_range(scanner); start != end; ++start) start->second->wait(kPatience);
  }

private:
  using Starts = std::multimap<DWORD, std::shared_ptr<Event>>;
  static inline Guarded<Starts> underWay_;

  const std::shared_ptr<Event> isOver_ = std::make_shared<Event>();
};

Outbox::Scan findScan(DWORD scanner) {
  return scans.change([=](const auto& all) {
    auto found = all.find(scanner);
    return found == all.end() ? Outbox::Scan() : found->second;
  });
}

void logDetail(std::invocable auto text) {
  log(category::kCOMServer, kLogDetail, text);
}

/// Null when that client has gone.
std::shared_ptr<Outbox> findOutbox(LONG clientId) {
  for (const auto& outbox : outboxes.get())
    if (outbox->isFor(clientId)) return outbox;
  return nullptr;
}

std::optional<std::string> copy(const BYTE* bytes, DWORD size) {
  return bytes ? std::optional(std::string(bytes, bytes + size)) : std::nullopt;
}

/// Nothing that goes wrong reaches the device's thread; the event is lost.
template <std::invocable<Outbox&> Post>
int post(LONG clientId, Post post) {
  guard([&] {
    if (auto outbox = findOutbox(clientId)) post(*outbox);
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

LONG EventClients::startScan(DWORD scanner, LONG owner, const std::function<LONG()>& start) {
  const Start underWay(scanner);
  if (LONG code = start()) return code;
  const auto connection = findOutbox(owner);
  const ClientAccount account = connection ? connection->getAccount() : ClientAccount();
  scans.change([&](auto& all) { all[scanner] = {++lastScan, owner, account}; });
  return ERROR_SUCCESS;
}

// A late piece of the picture is still of the same account.
void EventClients::endScan(DWORD scanner) {
  scans.change([=](auto& all) { all[scanner] = {.account = all[scanner].account}; });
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
    OutgoingEvent event{EventKind::SCAN_DATA,    clientId, handle, copy(data, size),
                        static_cast<LONG>(kind), value};
    if (event.isPicture()) Start::waitForAll(handle);
    outbox.postScanData(std::move(event), findScan(handle));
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
