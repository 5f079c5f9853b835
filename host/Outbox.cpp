#include "host/Outbox.h"

#include <algorithm>

#include "api/Events.h"
#include "framework/log/Logger.h"
#include "protocols/esc/EscCommands.h"

namespace kiv {
namespace {

constexpr int kAttempts = 2;
constexpr DWORD kPause = 2000;
constexpr DWORD kPatience = 10000;
constexpr size_t kMostEvents = 1000;
constexpr size_t kMostScanBytes = 4 << 20;

constexpr HRESULT kServerUnavailable = static_cast<HRESULT>(0x800706BA);
constexpr HRESULT kObjectDisconnected = static_cast<HRESULT>(0x80010108);

const BYTE* dataOf(const OutgoingEvent& event) {
  return event.bytes ? reinterpret_cast<const BYTE*>(event.bytes->data()) : nullptr;
}

size_t sizeOf(const OutgoingEvent& event) {
  return event.bytes ? event.bytes->size() : 0;
}

std::string describeBytes(const OutgoingEvent& event) {
  return toHexString(dataOf(event), static_cast<int>(sizeOf(event)));
}

HRESULT send(IEvents& client, const OutgoingEvent& event) {
  constexpr BYTE kNothing = 0;  // a notification has to have bytes
  const BYTE* data = dataOf(event);
  const LONG size = static_cast<LONG>(sizeOf(event));
  switch (event.kind) {
    case EventKind::ALERT:
      return client.onAlert(event.handle, data, size, event.clientId);
    case EventKind::NOTIFICATION:
      return client.onNotification(event.handle, event.type, event.value, data ? data : &kNothing, size,
                                   event.clientId);
    case EventKind::SCAN_DATA:
      return client.onAsyncData(event.handle, event.type, data, size, event.clientId, event.value);
    case EventKind::REPORT:
      return client.onReport(event.clientId, event.handle, data, size);
  }
  return S_OK;
}

std::string describeFailure(const OutgoingEvent& event, HRESULT result) {
  switch (event.kind) {
    case EventKind::ALERT:
      return "IEvent::onAlert() failed, alert=" + describeBytes(event);
    case EventKind::NOTIFICATION:
      return (StringBuilder("IEvent::onNotification() failed, cat/id=")
              << static_cast<DWORD>(event.type) << "," << static_cast<DWORD>(event.value)
              << " failed, hr=" << result)
          .str();
    case EventKind::SCAN_DATA:
      return (StringBuilder("IEvent::onAsyncData() hr=") << result).str();
    case EventKind::REPORT:
      return "IEvent::onReport() report=" + describeBytes(event) +
             " hr=" + StringBuilder(static_cast<DWORD>(result), 16).str();
  }
  return "";
}

}  // namespace

/// Some scanners send pictures under a kind of their own, and say whose job it is. Others send commands.
bool OutgoingEvent::isPicture() const {
  return value != 0 ? type == SCAN_DATA
                    : bytes && bytes->starts_with(kEscFormats[PScanDataEscCommandRow].prefix());
}

void Outbox::addClient(LONG clientId) {
  clients_.change([=](auto& all) { all.insert(std::ranges::upper_bound(all, clientId), clientId); });
}

bool Outbox::isFor(LONG clientId) {
  return clients_.change([=](const auto& all) { return std::ranges::binary_search(all, clientId); });
}

void Outbox::listen(EventKind kind, LONG clientId, DWORD handle, IUnknown* sink, bool keepsEarlier) {
  ComPointer<IEvents> added = ComPointer<IEvents>::share(static_cast<IEvents*>(sink));
  CriticalSectionLock lock(lock_);
  if (isClosed_) return;
  Listener& listener = listeners_[{kind, clientId}];
  if (!listener.sink || !keepsEarlier) std::swap(listener.sink, added);  // the other one goes after the lock
  listener.devices.try_emplace(handle);
}

Outbox::Left Outbox::leave(EventKind kind, LONG clientId, DWORD handle) {
  Left left;
  CriticalSectionLock lock(lock_);
  auto listener = listeners_.find({kind, clientId});
  if (listener == listeners_.end() || listener->second.devices.erase(handle) == 0) return left;
  if (listener->second.devices.empty()) {
    left.sink = std::move(listener->second.sink);
    listeners_.erase(listener);
  }
  auto isOurs = [=](const OutgoingEvent& event) {
    return event.kind == kind && event.clientId == clientId && event.handle == handle;
  };
  if (isCalling_ && current_ && isOurs(*current_)) left.call = callNumber_;
  drop(isOurs);
  return left;
}

void Outbox::waitFor(DWORD call) {
  const DWORD start = GetTickCount();
  for (DWORD waited = 0; call != 0 && waited < kPatience; waited = GetTickCount() - start) {
    std::shared_ptr<Event> change;
    {
      CriticalSectionLock lock(lock_);
      if (!isCalling_ || callNumber_ != call) return;
      change = getChange();
    }
    change->wait(kPatience - waited);
  }
}

Outbox::Listener* Outbox::find(const OutgoingEvent& event) {
  auto listener = listeners_.find({event.kind, event.clientId});
  bool isThere = listener != listeners_.end() && listener->second.devices.contains(event.handle);
  return isThere ? &listener->second : nullptr;
}

void Outbox::post(OutgoingEvent event) {
  const LONG clientId = event.clientId;
  bool hasStopped = false;
  {
    CriticalSectionLock lock(lock_);
    if (!find(event)) return;
    add(std::move(event));
    hasStopped = hasJustStopped();
    if (isStopped()) dropOldest();
  }
  if (hasStopped) logStop(clientId);
}

void Outbox::postScanData(OutgoingEvent event, const Scan& scan) {
  if (event.isPicture() && !account_.maySeeScansOf(scan.account)) return;
  const bool isOwner = event.clientId == scan.owner;
  for (;;) {
    std::shared_ptr<Event> change;
    DWORD patience = INFINITE;
    bool hasStopped = false;
    {
      CriticalSectionLock lock(lock_);
      Listener* listener = find(event);
      if (!listener) return;
      hasStopped = hasJustStopped();
      DWORD& leftOut = listener->devices[event.handle];
      bool isLeftOut = !isOwner && (isStopped() || (scan.number && leftOut == scan.number));
      if (isLeftOut)
        leftOut = scan.number;
      else if (scanBytes_ < kMostScanBytes)
        add(std::move(event));
      else {
        if (!isStopped()) patience = getTimeToStop();
        change = getChange();
      }
    }
    if (hasStopped) logStop(event.clientId);
    if (!change) return;
    change->wait(patience);
  }
}

void Outbox::add(OutgoingEvent event) {
  if (!thread_) {
    auto thread =
        std::make_unique<Thread>([self = shared_from_this()](ThreadRun& run) { return self->run(run); });
    thread->launch();
    thread_ = std::move(thread);
  }
  if (event.kind == EventKind::SCAN_DATA) {
    ++scanEvents_;
    scanBytes_ += sizeOf(event);
  }
  events_.push_back(std::move(event));
  added_.set();
}

void Outbox::noteTaken(const OutgoingEvent& event) {
  if (event.kind != EventKind::SCAN_DATA) return;
  --scanEvents_;
  scanBytes_ -= sizeOf(event);
  noteChange();
}

template <class Condition>
void Outbox::drop(Condition isDropped) {
  std::erase_if(events_, [&](const OutgoingEvent& event) {
    lock_.assertHeld();
    if (!isDropped(event)) return false;
    noteTaken(event);
    return true;
  });
  if (current_ && isDropped(*current_)) current_ = nullptr;
  noteChange();
}

void Outbox::dropOldest() {
  size_t surplus = events_.size() - scanEvents_;
  surplus -= std::min(surplus, kMostEvents);
  if (surplus == 0) return;
  std::erase_if(events_, [&](const OutgoingEvent& event) {
    if (surplus == 0 || event.kind == EventKind::SCAN_DATA) return false;
    --surplus;
    return true;
  });
}

void Outbox::forget(const OutgoingEvent& event, const IEvents* sink) {
  Listener gone;
  CriticalSectionLock lock(lock_);
  auto listener = listeners_.find({event.kind, event.clientId});
  if (listener == listeners_.end() || listener->second.sink.get() != sink) return;
  gone = std::move(listener->second);
  listeners_.erase(listener);
  drop([&](const OutgoingEvent& other) {
    return other.kind == event.kind && other.clientId == event.clientId;
  });
}

void Outbox::close() {
  Listeners listeners;
  std::deque<OutgoingEvent> events;
  std::unique_ptr<Thread> thread;
  bool isBusy = false;
  {
    CriticalSectionLock lock(lock_);
    isClosed_ = true;
    listeners.swap(listeners_);
    events.swap(events_);
    scanBytes_ = scanEvents_ = 0;
    current_ = nullptr;
    isBusy = isCalling_;
    thread = std::move(thread_);
    noteChange();
  }
  if (thread) thread->stop(isBusy ? 0 : kPatience);
}

DWORD Outbox::getTimeToStop() const {
  return isCalling_ ? kPatience - std::min(kPatience, GetTickCount() - callBegan_) : kPatience;
}

bool Outbox::hasJustStopped() {
  return isStopped() && !std::exchange(isStopNoted_, true);
}

void Outbox::logStop(LONG clientId) {
  log(category::kCOMServer, kLogError, [=] {
    return StringBuilder("Outbox: the client ") << clientId << " takes no events, is his program stopped?";
  });
}

std::shared_ptr<Event> Outbox::getChange() {
  if (!change_) change_ = std::make_shared<Event>();
  return change_;
}

void Outbox::noteChange() {
  if (auto change = std::exchange(change_, nullptr)) change->set();
}

DWORD Outbox::run(ThreadRun& run) {
  ComInitialize apartment;  // before any sink, which must go while the thread is in it
  const HANDLE events[] = {run.getStopEvent(), added_.getHandle()};
  while (!run.isStopping()) {
    OutgoingEvent event;
    if (!take(event)) {
      WaitForMultipleObjects(2, events, FALSE, INFINITE);
      continue;
    }
    guard([&] { deliver(event, run); });
    CriticalSectionLock lock(lock_);
    current_ = nullptr;
  }
  return ERROR_SUCCESS;
}

bool Outbox::take(OutgoingEvent& event) {
  CriticalSectionLock lock(lock_);
  if (events_.empty()) return false;
  event = std::move(events_.front());
  events_.pop_front();
  noteTaken(event);
  current_ = &event;
  return true;
}

void Outbox::deliver(const OutgoingEvent& event, ThreadRun& run) {
  bool isGone = true;
  ComPointer<IEvents> sink;
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    sink = beginCall(event);
    if (!sink) return;
    HRESULT result = send(*sink, event);
    if (!endCall(event) || SUCCEEDED(result)) return;
    const bool hasEnded = result == kServerUnavailable || result == kObjectDisconnected;
    isGone = isGone && hasEnded;
    log(category::kCOMServer, kLogDetail, [&] { return describeFailure(event, result); });
    // Who has ended is not waited for.
    if (!hasEnded && !run.sleep(kPause)) return;
  }
  if (isGone) forget(event, sink.get());
}

ComPointer<IEvents> Outbox::beginCall(const OutgoingEvent& event) {
  CriticalSectionLock lock(lock_);
  Listener* listener = current_ ? find(event) : nullptr;
  if (!listener) return {};
  isCalling_ = true;
  callBegan_ = GetTickCount();
  ++callNumber_;
  return listener->sink;
}

bool Outbox::endCall(const OutgoingEvent& event) {
  bool hasStopped = false;
  {
    CriticalSectionLock lock(lock_);
    if (isClosed_) return false;  // perhaps the host has ended, too
    hasStopped = hasJustStopped();
    if (isStopped()) dropOldest();
    isCalling_ = isStopNoted_ = false;
    noteChange();
  }
  if (hasStopped) logStop(event.clientId);
  return true;
}

}  // namespace kiv
