#include "core/printing/CpdPrinter.h"

#include "core/device/PerDevice.h"
#include "core/printing/CacheTask.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/bytes/CommandData.h"
#include "protocols/npa/CpdPrinterCache.h"
#include "protocols/npa/NpaCommands.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

/// What is known of each printer, also when nobody has had it open since. Who comes while it cannot be asked gets that.
struct Seen {
  Data cache;
  std::optional<DWORD> refusedAt;  // when it took no command: without paper it takes nothing at all
};
PerDevice<Guarded<Seen>> seenPrinters;

constexpr DWORD kRefusalLasts = 10000;

}  // namespace

CpdPrinter::CpdPrinter() : states_(*this, CpdPrinterState::closed()) {
  currentState().doEnterState(*this);
}

int CpdPrinter::doOpen() {
  return gate_.countOpen(use_.openCount, [this] { return states_.run(&CpdPrinterState::doOpen); });
}

int CpdPrinter::doClose() {
  return gate_.countClose(use_.openCount, [this] { return states_.run(&CpdPrinterState::doClose); });
}

void CpdPrinter::setCurrentState(const CpdPrinterState& state) {
  if (&state == &CpdPrinterState::open() || &state == &CpdPrinterState::closed()) gate_.open();
  states_.enter(state);
}

int CpdPrinter::doStartJob(const PrintJobInfo& job) {
  int code = gate_.startJob([&] {
    useMwo_ = readSetting("CpdPrinterMwo", 1) != 0;
    isCancelExpected_ = false;
    if (&currentState() == &CpdPrinterState::open()) mwo_.begin();
    return states_.run(&CpdPrinterState::doStartJob, job);
  });
  noteAnswer(code);
  return code;
}

int CpdPrinter::doPrint(Data& data) {
  return useMwo_ ? mwo_.print(data) : doWritePrintData(data);
}

int CpdPrinter::doWritePrintData(Data& data) {
  return states_.run(&CpdPrinterState::doPrint, data);
}

int CpdPrinter::doEndJob() {
  // A client that was told that its data is written has to learn here when it was not.
  int lost = useMwo_ ? mwo_.stop() : ERROR_SUCCESS;
  CriticalSectionLock lock(states_.getLock());
  if (lost == ERROR_CANCELLED) {
    use_.outcome.noteDropped();
    if (isCancelExpected_) currentState().doCancelPrint(*this);
  } else {
    use_.outcome.noteGivenUp(lost);
  }
  return currentState().doEndJob(*this);
}

int CpdPrinter::doCancelPrint() {
  return states_.run(&CpdPrinterState::doCancelPrint);
}

void CpdPrinter::purgeQueue() {
  if (useMwo_) mwo_.purge();
}

void CpdPrinter::expectCancel() {
  isCancelExpected_ = true;
  purgeQueue();
}

template <std::invocable Ask>
bool CpdPrinter::askWhenIdle(Ask ask, int& code) {
  const auto refusedAt = seenPrinters.get(getHandle())->get().refusedAt;
  code = ERROR_IO_PENDING;  // as it has refused
  if (refusedAt && GetTickCount() - *refusedAt < kRefusalLasts) return false;
  code = ERROR_INVALID_FUNCTION;
  const bool isIdle = gate_.enter([&] { code = ask(); });
  if (isIdle) noteAnswer(code);
  return isIdle;
}

void CpdPrinter::noteAnswer(int code) {
  seenPrinters.get(getHandle())->change([=](Seen& seen) {
    seen.refusedAt = code == ERROR_IO_PENDING ? std::optional(GetTickCount()) : std::nullopt;
  });
}

void CpdPrinter::noteCache(const Data& cache) {
  if (cache.size() == 0) return;
  setCacheData(cache);
  seenPrinters.get(getHandle())->change([&](Seen& seen) { seen.cache = cache; });
}

/// While the printer prints, who asks for its cache gets what it said last.
int CpdPrinter::doExchangeNpa(Data& request, Data& reply) {
  int code;
  const bool isAsked =
      askWhenIdle([&] { return states_.run(&CpdPrinterState::doExchangeNpa, request, reply); }, code);
  if (!CommandData(request).equals(GetCacheCommand().data())) return code;
  if (code == ERROR_SUCCESS) noteCache(reply);
  return code == ERROR_INVALID_FUNCTION ? takeKnownCache(reply, code, isAsked) : code;
}

int CpdPrinter::takeKnownCache(Data& cache, int code, bool isAsked) {
  Data known = getCacheData();
  if (known.size() == 0 && (!isAsked || code == ERROR_IO_PENDING))
    known = seenPrinters.get(getHandle())->get().cache;
  if (known.size() == 0) return code;
  cache = known;
  return ERROR_SUCCESS;
}

int CpdPrinter::doGetCache(Data& cache) {
  TraceScope trace(category::kServer,
                   [this] { return StringBuilder("CpdPrinter::doGetCache() handle=") << getHandle(); });
  int result = CacheTask(*this, *Connection(*this, connection::kCache), cache).doExecute();
  if (result != ERROR_INVALID_FUNCTION) return trace.result(result);
  trace.log(" sending NPA to get cache");
  result = askForCache(cache);
  if (ByteReader(cache).byte(0) == 0xA5) cache.consume(CpdPrinterCache::kHeaderSize, false);
  return trace.result(result);
}

int CpdPrinter::askForCache(Data& cache) {
  int code;
  auto ask = [&] {
    CriticalSectionLock lock(states_.getLock());
    const bool isOpen = currentState().doOpen(*this) == ERROR_SUCCESS;
    GetCacheCommand command;
    int result = currentState().doExchangeNpa(*this, command.data(), cache);
    if (result == ERROR_SUCCESS) noteCache(cache);
    if (isOpen) currentState().doClose(*this);
    return result;
  };
  const bool isAsked = askWhenIdle(ask, code);
  return takeKnownCache(cache, code, isAsked);
}

int CpdPrinter::doRegisterForAlerts(const ClientCallback<AlertCallback>& client) {
  return alertTask_.registerClient(client);
}

int CpdPrinter::doUnregisterForAlerts(LONG clientId) {
  return alertTask_.unregisterClient(clientId);
}

int CpdPrinter::doRegisterForNotifications(const NotificationRegistration& client) {
  if (NotificationTask* task = getNotificationTask()) return task->registerClient(client);
  log(category::kServer, kLogError, "CpdPrinter::doRegisterForNotifications() cannot get NotificationTask");
  return ERROR_INTERNAL_ERROR;
}

int CpdPrinter::doUnregisterForNotifications(LONG clientId) {
  if (NotificationTask* task = getNotificationTask()) return task->unregisterClient(clientId);
  log(category::kServer, kLogError, "CpdPrinter::doUnregisterForNotifications() cannot get NotificationTask");
  return ERROR_INTERNAL_ERROR;
}

NotificationTask* CpdPrinter::getNotificationTask() {
  CriticalSectionLock lock(taskLock_);
  if (notificationTask_) return notificationTask_.get();
  DWORD handle;
  std::string properties = getProperties();
  if (getLongProperty(properties, property::kHandle, handle) != ERROR_SUCCESS) {
    log(category::kServer, kLogError,
        [&] { return StringBuilder("TransportString does not contain handle:") << properties; });
    return nullptr;
  }
  notificationTask_ = std::make_unique<NotificationTask>(handle);
  return notificationTask_.get();
}

void CpdPrinter::notify(Notification& notification) {
  if (NotificationTask* task = getNotificationTask()) task->notify(notification);
}

void CpdPrinter::forgetClients() {
  alertTask_.forgetClients();
  CriticalSectionLock lock(taskLock_);
  if (notificationTask_) notificationTask_->forgetClients();
}

int CpdPrinter::doGetCurrentState(LONG& state) {
  TraceScope trace(category::kServer, "doGetCurrentState()");
  state = currentState().stateCode();
  trace.setResult((StringBuilder("ERROR_SUCCESS, state=") << state).str());
  return ERROR_SUCCESS;
}

void CpdPrinter::setBidiAllowed(bool allowed) {
  log(category::kServer, kLogDetail,
      [&] { return StringBuilder("CpdPrinter::setBidiAllowed(") << allowed << ") handle=" << getHandle(); });
  storeBidiAllowed(allowed);
}

void CpdPrinter::setCacheField(WORD id, const Data& value) {
  getCacheRecord().change([&](Data& stored) {
    if (!CpdPrinterCache::isValid(stored)) return;
    CpdPrinterCache cache(stored);
    cache.setField(id, value);
    stored = cache.data();
  });
}

}  // namespace kiv
