#include "core/BpdScanner.h"

#include "core/BpdScanJobSettings.h"
#include "core/BpdScanStartJobTask.h"
#include "core/ObjectStoreBidiTask.h"
#include "framework/LocalizedSettings.h"
#include "framework/Logger.h"
#include "framework/TransportNames.h"
#include "protocols/ObjectStoreData.h"

namespace kiv {
namespace {

DWORD getJobSettingLong(LONG clientId, const char* tag) {
  std::string text;
  BpdScanJobSettings::getInstance().getValue(clientId, tag, text);
  return static_cast<DWORD>(strtoul(text.c_str(), nullptr, 10));
}

DWORD getTimeoutMultiplier(LONG clientId) {
  if (DWORD multiplier = getJobSettingLong(clientId, "TimeoutX")) return multiplier;
  DWORD multiplier = 1;
  return LocalizedSettings().getLong("Usb1\\Settings\\", "Usb1BpdScanTimeoutMultiplier", multiplier,
                                     kProductKey)
             ? multiplier
             : 1;
}

}  // namespace

BpdScanner::BpdScanner() : states_(*this, BpdScannerState::closed()) {
  currentState().doEnterState(*this);
}

/// The threads hold the scanner, so none is left but perhaps this one.
BpdScanner::~BpdScanner() = default;

int BpdScanner::doOpen() {
  return states_.run(&BpdScannerState::doOpen);
}

int BpdScanner::doClose() {
  int code = states_.run(&BpdScannerState::doClose);
  if (states_.is(BpdScannerState::closed())) timer_.finish();
  return code;
}

int BpdScanner::doStartJob(LONG clientId, const char* parameters) {
  return states_.run(&BpdScannerState::doStartJob, clientId, parameters);
}

int BpdScanner::doEndJob(LONG clientId) {
  return states_.run(&BpdScannerState::doEndJob, clientId);
}

void BpdScanner::doAbandonJob() {
  CriticalSectionLock lock(states_.getLock());
  if (!isInJob()) return;
  use_.jobActive = false;
  setCurrentState(BpdScannerState::open());
}

int BpdScanner::doExchangeData(LONG clientId, Data& request, Data& reply) {
  CriticalSectionLock lock(states_.getLock());
  return currentState().doExchangeData(*this, clientId, request, reply);
}

int BpdScanner::doExchangeData(LONG clientId, Data& request) {
  CriticalSectionLock lock(states_.getLock());
  return currentState().doExchangeData(*this, clientId, request);
}

// Registrations wait for clients that are being told something, and these may wait for the state lock. So
// they do without it, and a registration that meets the last close takes itself back.

int BpdScanner::doRegisterForAsyncData(const ClientCallback<AsyncDataCallback>& client) {
  int code = currentState().doRegisterForAsyncData(*this, client);
  if (states_.is(BpdScannerState::closed())) asyncDataTask_.forgetClients();
  return code;
}

int BpdScanner::doUnregisterForAsyncData(LONG clientId) {
  return currentState().doUnregisterForAsyncData(*this, clientId);
}

int BpdScanner::enterTransport() {
  Connection bidi(*this, connection::kBidi);
  if (int code = bidi.open()) return code;
  bidi_ = std::move(bidi);
  background_.change([](Background& background) { background.isOpen = true; });
  return ERROR_SUCCESS;
}

void BpdScanner::leaveTransport() {
  giveUpStart();
  timer_.stop();
  asyncDataTask_.forgetClients();
  auto requests = background_.change([](Background& background) {
    background.isOpen = false;
    return std::exchange(background.requests, {});
  });
  requests.clear();  // waits for them
  bidi_.reset();
}

void BpdScanner::launchJob(LONG clientId) {
  giveUpStart();
  use_.jobActive = true;
  use_.jobOwner = clientId;
  timedOut_ = false;
  endSignal_.set(std::make_shared<Event>());
  tracking_ = getJobSettingLong(clientId, "Track") != 0;
  DWORD multiplier = getTimeoutMultiplier(clientId);
  timer_.setMultiplier(multiplier);
  injectEvent((StringBuilder("TimeoutX=") << multiplier).str());
  // An earlier worker may still be telling a client, who waits for the state lock.
  if (startWorker_) startWorker_->stop(0);
  startWorker_ = std::make_unique<Thread>([this, clientId, held = hold()](ThreadRun&) {
    runStart(clientId);
    return DWORD{ERROR_SUCCESS};
  });
  startOver_.reset();
  if (int code = guard([this] { startWorker_->launch(); })) {
    startOver_.set();
    throw Win32Exception("BpdScanner::launchJob()", code);
  }
}

void BpdScanner::giveUpStart() {
  getEndSignal()->set();
  if (GetCurrentThreadId() != startThreadId_) startOver_.wait(INFINITE);
}

void BpdScanner::runStart(LONG clientId) {
  TraceScope trace(category::kServer, [this] {
    return StringBuilder("BpdScannerOpen::runMethod(handle=") << getHandle() << ")";
  });
  startThreadId_ = GetCurrentThreadId();
  scanning_ = true;
  asyncDataTask_.resetJob(clientId);
  int code = guard([&] {
    int started = BpdScanStartJobTask(*this, clientId).doExecute();
    if (started == ERROR_SUCCESS) timer_.start(clientId);
    return started;
  });
  trace.setResult(code);
  const bool hasFailed = code != ERROR_SUCCESS, isToldOf = hasFailed && !isEndingJob();
  if (hasFailed) {
    asyncDataTask_.markJobDone();
    scanning_ = false;
    use_.jobActive = false;
  }
  // Nobody waits for the worker any more: a client may end the job when he is told.
  startThreadId_ = 0;
  startOver_.set();
  if (isToldOf) injectEvent("Scanner.CommError");
}

bool BpdScanner::isScanning() {
  if (!asyncDataTask_.isJobActive()) scanning_ = false;
  return scanning_;
}

void BpdScanner::track(const ObjectStoreRequest& request) {
  if (!tracking_) return;
  asyncDataTask_.inject("<?Sending>" + request.text);
}

int BpdScanner::sendRequest(const ObjectStoreRequest& request, std::string* reply) {
  track(request);
  if (!bidi_) return ERROR_INVALID_HANDLE;  // a client has closed the scanner when he was told
  Data message(request.text), answer;
  int code = ObjectStoreBidiTask(*this, *bidi_, exchangeLock_, request.id, message, answer).doExecute();
  if (reply) *reply = dataToString(answer);
  return code;
}

void BpdScanner::sendRequestInBackground(const ObjectStoreRequest& request) {
  track(request);
  background_.change([&](Background& background) {
    if (!background.isOpen) return;
    std::erase_if(background.requests, [](const auto& earlier) { return earlier->join(0); });
    background.requests.push_back(std::make_unique<Thread>([this, request](ThreadRun&) {
      Data message(request.text), answer;
      ObjectStoreBidiTask task(*this, *bidi_, exchangeLock_, request.id, message, answer);
      return static_cast<DWORD>(task.runMethod());
    }));
    background.requests.back()->launch();
  });
}

void BpdScanner::injectEvent(const std::string& name) {
  asyncDataTask_.inject("<" + name + ">");
}

void BpdScanner::scanJobTimeout(LONG clientId) {
  auto describe = [=, this] {
    return StringBuilder("BpdScanner::scanJobTimeout(handle=")
           << getHandle() << ", clientId=" << clientId << ")";
  };
  TraceScope trace(category::kServer, describe);
  const std::shared_ptr<Event> endSignal = getEndSignal();
  if (!isScanning()) return trace.log(" not scanning");
  asyncDataTask_.reportDataTimeout();
  timedOut_ = true;
  if (endSignal->wait(10000)) return trace.log(" end signal seen");
  trace.log(" finish failed");
  CriticalSectionLock lock(states_.getLock());
  // The owner may have ended it at the last moment, and begun another one.
  if (!endSignal->wait(0)) doEndJob(clientId);
}

}  // namespace kiv
