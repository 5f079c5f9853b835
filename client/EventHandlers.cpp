/*
 * Brings the host's events to the functions that clients have registered, with one handler for
 * each kind of event. The on... methods run on the thread that brings the event: they copy it,
 * queue it and return at once. The handler's own thread later calls deliver(), which looks up the
 * client and calls it. As the two sides meet only in the queue, a ClientEvent has to carry all
 * that the callback needs; kind and value hold what a handler has beyond handle, id and bytes.
 */
#include "client/EventHandlers.h"

#include "api/Events.h"
#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"
#include "protocols/esc/EscCommandFactory.h"
#include "protocols/esc/EscCommands.h"

namespace kiv {

// Gives a handler its single instance: getInstance() makes it if need be, destroyInstance() ends
// it, and with it its thread. The name is pasted together, as in theAlertHandler, so each handler
// has a variable of its own.
#define KIV_SINGLETON(Handler)                           \
  namespace {                                            \
  Singleton<Handler> the##Handler;                       \
  }                                                      \
  Handler& Handler::getInstance() {                      \
    return the##Handler.get([] { return new Handler; }); \
  }                                                      \
  void Handler::destroyInstance() {                      \
    the##Handler.destroy();                              \
  }
KIV_SINGLETON(AlertHandler)
KIV_SINGLETON(NotificationHandler)
KIV_SINGLETON(AsyncDataHandler)
KIV_SINGLETON(ReportHandler)
#undef KIV_SINGLETON

HRESULT AlertHandler::onAlert(DWORD handle, const BYTE* alert, LONG size, LONG clientId) {
  // The bytes belong to the caller and may be gone once this method returns, so the queue needs
  // its own copy.
  ClientEvent event = copy(handle, clientId, alert, size);
  TraceScope trace(category::kComClient, [&] {
    return StringBuilder("AlertHandler::onAlert() callback clientId=")
           << clientId << " alert=" << toHexString(event.data(), size);
  });
  trace.setResult("S_OK");
  return queue(std::move(event));
}

void AlertHandler::deliver(const ClientEvent& event) {
  // Nobody may be registered for this handle and id, or no longer; then the event is dropped
  // without a word.
  if (AlertCallback* client = find(event)) client(event.handle, event.data(), event.size(), event.clientId);
}

HRESULT NotificationHandler::onNotification(DWORD handle, LONG category, LONG id, const BYTE* data, LONG size,
                                            LONG clientId) {
  ClientEvent event = copy(handle, clientId, data, size);
  // The category travels as kind and the id as value. deliver() has to unpack them in the same
  // way, and turns them into the DWORDs that the client expects.
  event.kind = category;
  event.value = id;
  TraceScope trace(category::kComClient, [&] {
    return StringBuilder("NotificationHandler::onNotification() clientId=")
           << clientId << " handle=" << handle << " category=" << category << " id=" << id
           << " notification=\"" << toHexString(data, size) << "\"";
  });
  return queue(std::move(event));
}

void NotificationHandler::deliver(const ClientEvent& event) {
  if (NotificationCallback* client = find(event))
    client(event.handle, static_cast<DWORD>(event.kind), static_cast<DWORD>(event.value), event.data(),
           event.size(), event.clientId);
}

// The settings are read once and hold as long as this instance. start() must stay last, for the
// new thread may deliver at once and reads them without a lock.
AsyncDataHandler::AsyncDataHandler() {
  LocalizedSettings settings;
  discardsScanData_ = isRuntimeSwitchOn("ClientDiscardScanData");
  settings.getLongDefault("Settings\\", "ClientNeedsUnbufferedScanData", splits_, 1, kProductKey);
  settings.getLongDefault("Settings\\", "ScannerCalcThroughput", calculatesThroughput_, 0, kProductKey);
  start();
}

HRESULT AsyncDataHandler::onAsyncData(DWORD handle, LONG kind, const BYTE* data, LONG size, LONG clientId,
                                      LONG value) {
  ClientEvent event = copy(handle, clientId, data, size);
  event.kind = kind;
  event.value = value;
  return queue(std::move(event));
}

void AsyncDataHandler::deliver(const ClientEvent& event) {
  AsyncDataCallback* client = find(event);
  if (!client) return;
  log(category::kComClient, kLogDetail, [&] {
    return StringBuilder("AsyncDataHandler::callbackThread() handle=")
           << event.handle << " clientId=" << event.clientId << " size=" << event.size();
  });
  // Some scanners send the image itself and texts, each kind under a bit of its own.
  bool isPlain = (event.kind == SCAN_DATA || event.kind == SCAN_JOB_EVENT || event.kind == SCAN_EVENT) &&
                 (event.value != 0 || event.bytes.empty() || event.bytes[0] != 0x1B);
  // Example: kind 0x2000 with value 0 and "TimeoutX=1" is plain, for it does not begin with ESC
  // (0x1B); the same kind with ESC in front is split. Discarding scan data has no effect on what
  // is passed on whole here.
  if (isPlain || !splits_)
    call(client, event, event.data(), event.size());
  else
    deliverCommands(event, client);
}

/// What is no whole command is dropped, and all that follows it.
void AsyncDataHandler::deliverCommands(const ClientEvent& event, AsyncDataCallback* client) {
  constexpr size_t kHeader = EscCommand::kHeaderSize;
  // at never passes the size, since a length is checked against the rest before it is added; so
  // the unsigned difference cannot wrap. Of 25 bytes with commands of 12 and 8, the last 5 are
  // less than a header and end the loop.
  for (size_t at = 0; event.size() - at >= kHeader;) {
    Data header(event.data() + at, kHeader);
    auto command = EscCommandFactory::makeCommand(header);
    // Without a known header there is no length, and so no way to find where the next command
    // begins.
    if (command->headerSize() == 0) return;
    size_t length = kHeader + static_cast<size_t>(command->parameterLength());
    if (length > event.size() - at) return;
    if (!discardsScanData_ || !PScanDataEscCommand().isA(header))
      call(client, event, event.data() + at, static_cast<DWORD>(length));
    // Also for a command that was discarded, or the loop would stay on it.
    at += length;
  }
}

void AsyncDataHandler::call(AsyncDataCallback* client, const ClientEvent& event, const BYTE* bytes,
                            DWORD size) {
  // The client's code is logged and has no other effect: the commands that follow are still
  // delivered.
  int code = client(event.clientId, event.value, event.handle, static_cast<DWORD>(event.kind), bytes, size);
  if (code != 0)
    log(category::kComClient, kLogDetail,
        [&] { return StringBuilder("AsyncDataHandler::sendAsyncData() callback error=") << code; });
}

HRESULT ReportHandler::onReport(LONG clientId, DWORD handle, const BYTE* report, LONG size) {
  // Here the id comes before the handle, in copy() after it. Both are integers that convert
  // silently, so the compiler would not notice if they were swapped.
  return queue(copy(handle, clientId, report, size));
}

void ReportHandler::deliver(const ClientEvent& event) {
  ReportCallback* client = find(event);
  if (!client) return;
  log(category::kComClient, kLogDetail, [&] {
    return StringBuilder("ReportHandler::callback() clientId=")
           << event.clientId << " handle=" << event.handle
           << " report=" << toHexString(event.data(), static_cast<int>(event.size()));
  });
  client(event.clientId, event.handle, event.data(), event.size());
}

}  // namespace kiv
