/*
 * Passes operations on to the current state and does the work that the states ask for. launchJob
 * starts a worker that runs the start task and, on success, the watchdog; the job's end signal
 * tells both when it is over. Requests go out on one connection, either awaited in sendRequest or
 * left to a background worker with room for one more in waiting. What the clients should hear goes
 * through asyncDataTask_.
 */
#include "core/scanning/BpdScanner.h"

#include "core/device/ObjectStoreBidiTask.h"
#include "core/scanning/BpdScanJobSettings.h"
#include "core/scanning/BpdScanStartJobTask.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"
#include "protocols/objectstore/ObjectStoreData.h"

namespace kiv {
namespace {

// A tag that is not set, or does not begin with a number, gives 0, which the callers take for off
// or not set.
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
             ? limitSetting(multiplier, 1)
             : 1;
}

}  // namespace

BpdScanner::BpdScanner() : states_(*this, BpdScannerState::closed()) {
  currentState().doEnterState(*this);
}

/// The threads hold the scanner, so none is left but perhaps this one.
BpdScanner::~BpdScanner() = default;

/// The tasks that wait for an answer get it first.
void BpdScanner::doAccept(Data& data) {
  notify(data);
  asyncDataTask_.getClients().keepPace();
}

int BpdScanner::doOpen() {
  return states_.run(&BpdScannerState::doOpen);
}

int BpdScanner::doClose() {
  BpdScanClients::Call call(asyncDataTask_.getClients());
  return states_.run(&BpdScannerState::doClose);
}

int BpdScanner::doStartJob(LONG clientId, const char* parameters) {
  BpdScanClients::Call call(asyncDataTask_.getClients());
  return states_.run(&BpdScannerState::doStartJob, clientId, parameters);
}

int BpdScanner::doEndJob(LONG clientId) {
  BpdScanClients::Call call(asyncDataTask_.getClients());
  return states_.run(&BpdScannerState::doEndJob, clientId);
}

void BpdScanner::doAbandonJob() {
  CriticalSectionLock lock(states_.getLock());
  if (!isInJob()) return;
  use_.jobActive = false;
  setCurrentState(BpdScannerState::open());
}

void BpdScanner::doForgetClient(LONG clientId) {
  BpdScanJobSettings::getInstance().eraseSetAt(getHandle(), clientId);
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
  // Kept in bidi_ only when it has opened, and background requests are let in after that, since
  // they use it.
  Connection bidi(*this, connection::kBidi);
  if (int code = bidi.open()) return code;
  bidi_ = std::move(bidi);
  CriticalSectionLock lock(background_.lock);
  background_.isOpen = true;
  return ERROR_SUCCESS;
}

void BpdScanner::leaveTransport() {
  // The order matters: the start worker goes before the watchdog, which it could otherwise start
  // again, and the connection goes last because the background worker may still be using it.
  giveUpStart();
  timer_.finish();
  asyncDataTask_.forgetClients();
  {
    CriticalSectionLock lock(background_.lock);
    background_.isOpen = false;
    // Nobody kills a request that has no answer yet: it ends by itself.
    if (background_.isBusy) log(category::kBidi, kLogDetail, "Need to kill thread");
  }
  // Outside the lock, which the worker needs once more to see that isOpen is false; if it were
  // held here, neither would go on.
  background_.worker.reset();  // waits for it
  bidi_.reset();
}

std::shared_ptr<Event> BpdScanner::getEndSignal() {
  CriticalSectionLock lock(jobLock_);
  return endSignal_;
}

void BpdScanner::launchJob(LONG clientId) {
  // The earlier start must be gone before its end signal is replaced below, as its task asks for
  // the current one.
  giveUpStart();
  use_.jobActive = true;
  use_.jobOwner = clientId;
  {
    CriticalSectionLock lock(jobLock_);
    // A new event marks a new job: a late watchdog still holds the old one, and reportTimeout
    // turns it away.
    endSignal_ = std::make_shared<Event>();
    timedOut_ = false;
  }
  tracking_ = getJobSettingLong(clientId, "Track") != 0;
  DWORD multiplier = getTimeoutMultiplier(clientId);
  timer_.setMultiplier(multiplier);
  injectEvent((StringBuilder("TimeoutX=") << multiplier).str());
  auto worker = std::make_unique<Thread>([this, clientId](ThreadRun&) {
    runStart(clientId);
    return DWORD{ERROR_SUCCESS};
  });
  worker->launch();
  startWorker_ = std::move(worker);
}

void BpdScanner::giveUpStart() {
  // First the signal, then the wait: the other way round it would last until the start had run its
  // full course.
  getEndSignal()->set();
  startWorker_.reset();
}

void BpdScanner::runStart(LONG clientId) {
  TraceScope trace(category::kServer, [this] {
    return StringBuilder("BpdScannerOpen::runMethod(handle=") << getHandle() << ")";
  });
  scanning_ = true;
  asyncDataTask_.resetJob(clientId);
  int code = guard([&] {
    int started = BpdScanStartJobTask(*this, clientId).doExecute();
    if (started == ERROR_SUCCESS) startTimer(clientId);
    return started;
  });
  trace.setResult(code);
  if (code == ERROR_SUCCESS) return;
  asyncDataTask_.markJobDone();
  // A start that failed because the job is being ended is not reported as an error of the scanner.
  if (!isEndingJob()) injectEvent("Scanner.CommError");
  scanning_ = false;
  use_.jobActive = false;
}

void BpdScanner::startTimer(LONG clientId) {
  // It may be the last one to use the scanner.
  timer_.start(
      [this, clientId, endSignal = getEndSignal(), held = hold()] { scanJobTimeout(clientId, endSignal); });
}

// Asking also updates: once the data task has no active job, scanning_ turns false and stays so
// until it is set again.
bool BpdScanner::isScanning() {
  if (!asyncDataTask_.isJobActive()) scanning_ = false;
  return scanning_;
}

// Checks again at each wake, so whoever changes one of these conditions has to call noteChange
// afterwards, or the wait goes on.
void BpdScanner::waitForScan() {
  while (isScanning() && !timedOut_) changed_.wait(INFINITE);
}

void BpdScanner::track(const ObjectStoreRequest& request) {
  if (!tracking_) return;
  Data copy("<?Sending>" + request.text);
  asyncDataTask_.update(copy);
}

int BpdScanner::sendRequest(const ObjectStoreRequest& request, std::string* reply) {
  track(request);
  Data message(request.text), answer;
  int code = ObjectStoreBidiTask(*this, *bidi_, exchangeLock_, request.id, message, answer).doExecute();
  if (reply) *reply = dataToString(answer);
  return code;
}

void BpdScanner::sendRequestInBackground(const ObjectStoreRequest& request) {
  CriticalSectionLock lock(background_.lock);
  if (!background_.isOpen) return;
  // While A is being sent, B and then C come: C takes the place of B, and A's worker sends C next.
  background_.next = request;
  if (background_.isBusy) return;
  auto worker = std::make_unique<Thread>([this](ThreadRun&) -> DWORD { return sendInBackground(), 0; });
  worker->launch();
  // The lock is still held, so the new worker cannot look for a request and clear isBusy before it
  // is set here.
  background_.isBusy = true;
  background_.worker = std::move(worker);
}

void BpdScanner::sendInBackground() {
  TraceScope trace(category::kBidi, "ObjectStoreBidiTask::doExecuteBackground()");
  for (;;) {
    std::optional<ObjectStoreRequest> request;
    {
      CriticalSectionLock lock(background_.lock);
      if (background_.isOpen) request.swap(background_.next);
      // Has an effect only after the close: then nothing was taken, and the waiting request is
      // dropped.
      background_.next.reset();
      // Cleared under the same lock that found nothing, so a request added right after starts a
      // new worker and is not left lying.
      background_.isBusy = request.has_value();
    }
    if (!request) return;
    guard([&] {
      track(*request);
      Data message(request->text), answer;
      ObjectStoreBidiTask(*this, *bidi_, exchangeLock_, request->id, message, answer).runMethod();
    });
  }
}

void BpdScanner::injectEvent(const std::string& name) {
  Data event("<" + name + ">");
  asyncDataTask_.update(event);
}

void BpdScanner::scanJobTimeout(LONG clientId, const std::shared_ptr<Event>& endSignal) {
  TraceScope trace(category::kServer, [=, this] {
    return StringBuilder("BpdScanner::scanJobTimeout(handle=")
           << getHandle() << "clientId=" << clientId << ")";
  });
  auto tell = [=, this](const char* what) {
    log(category::kServer, kLogDetail, [=, this] {
      return StringBuilder("BpdScanner::scanJobTimeout(handle=")
             << getHandle() << ", clientId=" << clientId << ") " << what;
    });
  };
  if (!reportTimeout(endSignal)) return tell("not scanning");
  if (endSignal->wait(10000)) return tell("end signal seen");
  tell("finish failed");
  // Declared before the lock and so destroyed after it: its wait for the clients must not hold the
  // state lock, which they may need.
  BpdScanClients::Call call(asyncDataTask_.getClients());
  CriticalSectionLock lock(states_.getLock());
  // The owner may have ended it at the last moment, and begun another one.
  if (!endSignal->wait(0)) currentState().doEndJob(*this, clientId);
}

/// The clients hear it before anything of the next job.
bool BpdScanner::reportTimeout(const std::shared_ptr<Event>& endSignal) {
  CriticalSectionLock lock(jobLock_);
  if (endSignal != endSignal_ || !isScanning()) return false;
  asyncDataTask_.reportDataTimeout();
  // Set before the wake, or waitForScan could find nothing new and sleep on.
  timedOut_ = true;
  noteChange();
  return true;
}

}  // namespace kiv
