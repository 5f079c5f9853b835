#include "core/scanning/BpdScanAsyncDataTask.h"

#include "core/scanning/BpdScanner.h"
#include "framework/log/Logger.h"
#include "protocols/objectstore/ObjectStoreRequests.h"

namespace kiv {
namespace {

constexpr char kCommError[] = "Scanner.CommError";

std::string_view view(const Data& block) {
  return {reinterpret_cast<const char*>(block.data()), block.size()};
}

}  // namespace

BpdScanAsyncDataTask::BpdScanAsyncDataTask(BpdScanner& scanner) : scanner_(scanner), clients_(scanner) {}

int BpdScanAsyncDataTask::registerClient(const Client& client) {
  TraceScope trace(category::kServer, [&] {
    return StringBuilder("BpdScanAsyncDataTask::registerClient() clientId=")
           << client.clientId << " dataMask=0x" << StringBuilder(uint32_t{client.mask}, 16).str();
  });
  CriticalSectionLock lock(lock_);
  if (!client.callback || clients_.get().find(client.clientId)) return trace.result(ERROR_INVALID_PARAMETER);
  clients_.get().put(client);
  if (!std::exchange(isListening_, true)) {
    log(category::kServer, kLogDetail, "BpdScanAsyncDataTask::registerClient(): attaching as observer");
    attachTo(scanner_);
  }
  return trace.result(ERROR_SUCCESS);
}

int BpdScanAsyncDataTask::unregisterClient(LONG clientId) {
  TraceScope trace(category::kServer, [=] {
    return StringBuilder("BpdScanAsyncDataTask::unregisterClient() clientId=") << clientId;
  });
  clients_.remove(clientId);
  CriticalSectionLock lock(lock_);
  if (clients_.get().isEmpty()) stopListening();
  return trace.result(ERROR_SUCCESS);
}

void BpdScanAsyncDataTask::forgetClients() {
  {
    CriticalSectionLock lock(lock_);
    clients_.get().clear();
    stopListening();
  }
  clients_.stop();
}

void BpdScanAsyncDataTask::stopListening() {
  if (!std::exchange(isListening_, false)) return;
  log(category::kServer, kLogDetail, "BpdScanAsyncDataTask::unregisterClient() detaching as observer");
  detachFrom(scanner_);
}

void BpdScanAsyncDataTask::resetJob(LONG owner) {
  jobEnd_ = scanComplete_ = false;
  blockCount_ = byteCount_ = 0;
  jobOwner_ = owner;
}

void BpdScanAsyncDataTask::markJobDone() {
  jobEnd_ = scanComplete_ = true;
  scanner_.noteChange();
}

void BpdScanAsyncDataTask::reportDataTimeout() {
  if (!isJobActive()) return;
  doScanAlertCallbacks(SCAN_JOB_EVENT, "Job.DataTimeout");
  doScanAlertCallbacks(SCAN_JOB_EVENT, "Scan.Error");
  markJobDone();
  finishJobIfComplete();
}

void BpdScanAsyncDataTask::finishJobIfComplete() {
  if (!isJobActive()) doScanAlertCallbacks(SCAN_JOB_EVENT, "Job.End");
}

/// What cannot be read is for nobody.
void BpdScanAsyncDataTask::update(Data& block) {
  guard([&] { updateClients(block); });
}

void BpdScanAsyncDataTask::updateClients(Data& block) {
  if (block.size() == 0) {
    if (block.getStatus() == ERROR_SUCCESS) return;
    scanner_.setTimerPhase(BpdScanJobTimer::READ_ERROR);
    if (scanner_.isTracking())
      doScanAlertCallbacks(SCAN_JOB_EVENT, (StringBuilder("Read Error=") << block.getStatus()).str());
    return;
  }
  auto event = parseScanEvent(view(block));
  if (!event) return;
  if (event->code != ScanEvent::kMessage) return handleScanEvent(*event, block);
  if (scanner_.isTracking()) doScanAlertCallbacks(SCAN_EVENT, view(block));
  if (getMessageType(view(block)).type == MessageType::kMethod) handleEventMessage(view(block));
}

void BpdScanAsyncDataTask::handleScanEvent(const ScanEvent& event, Data& block) {
  bool isScanning = scanner_.isScanning();
  auto tellInScan = [&] {
    if (isScanning) doScanAlertCallbacks(SCAN_JOB_EVENT, event.name);
  };
  switch (event.code) {
    case ScanEvent::kScanData:
      scanner_.setTimerPhase(BpdScanJobTimer::SCAN_DATA);
      handleScanData(block, event.end, isScanning);
      return scanner_.countDataBlock();
    case ScanEvent::kJobStart:
      if (isScanning) jobEnd_ = false;
      return tellInScan();
    case ScanEvent::kJobEnd:
      jobEnd_ = true;
      scanner_.noteChange();
      return finishJobIfComplete();
    case ScanEvent::kPageStart:
      scanner_.setTimerPhase(BpdScanJobTimer::PAGE_START);
      return tellInScan();
    case ScanEvent::kPageEnd:
      scanner_.setTimerPhase(BpdScanJobTimer::PAGE_END);
      return tellInScan();
    default:
      doScanAlertCallbacks(event.name == kCommError ? SCAN_EVENT : SCAN_JOB_EVENT, event.name);
  }
}

/// Data that comes outside a scan is only counted. The clients get the block itself: nobody else wants it.
void BpdScanAsyncDataTask::handleScanData(Data& block, size_t begin, bool isScanning) {
  const size_t size = block.size() - begin;
  byteCount_ += static_cast<DWORD>(size);
  ++blockCount_;
  log(category::kBidi, kLogDetail, [&] {
    return StringBuilder("BpdScanAsyncDataTask::updateClients: data callback ")
           << DWORD{blockCount_} << ", size " << size << ", bytes " << DWORD{byteCount_};
  });
  if (!isScanning) return;
  TraceScope trace(category::kServer, "BpdScanAsyncDataTask::handleScanDataCallbacks()");
  if (!clients_.isWanted(SCAN_DATA))
    return log(category::kServer, kLogDetail,
               "BpdScanAsyncDataTask::handleScanDataCallbacks: callback not found!");
  Data bytes = std::move(block);
  bytes.consume(begin, false);
  clients_.tell({SCAN_DATA, jobOwner_, scanner_.getHandle(), std::move(bytes)});
}

void BpdScanAsyncDataTask::handleEventMessage(std::string_view message) {
  log(category::kServer, kLogDetail, [] {
    return StringBuilder("BpdScanAsyncDataTask message type: ") << messageTypeName(MessageType::kMethod);
  });
  EventMessage event = parseEventMessage(message);
  bool isOurs = strtoul(event.observer.c_str(), nullptr, 10) == scanner_.getHandle();
  if (isOurs ? handleJobState(event) : event.observer == "Observer_System")
    doScanAlertCallbacks(SCAN_EVENT, event.detail);
}

bool BpdScanAsyncDataTask::handleJobState(const EventMessage& event) {
  if (event.jobType != "ScanJob") {
    if (event.event != "pageScanned") return true;
    if (event.detail == "ADF") doScanAlertCallbacks(SCAN_JOB_EVENT, "Job.AdfEvent");
    if (event.detail == "Flatbed") doScanAlertCallbacks(SCAN_JOB_EVENT, "Job.FlatbedEvent");
  } else if (event.detail == "Warming") {
    scanner_.setTimerPhase(BpdScanJobTimer::WARMING);
    doScanAlertCallbacks(SCAN_EVENT, "Lamp.Warming");
    return false;
  } else if (event.detail == "Wait Next Original") {
    scanner_.sendRequestInBackground(makeCallMethodMessage(event.objectName + ".scanJob", "done"));
    return false;
  } else if (event.detail == "Complete") {
    scanComplete_ = true;
    scanner_.noteChange();
    finishJobIfComplete();
  }
  return true;
}

void BpdScanAsyncDataTask::doScanAlertCallbacks(ScanDataKind kind, std::string_view text) {
  TraceScope trace(category::kServer, "BpdScanAsyncDataTask::doScanAlertCallbacks()");
  if (!clients_.isWanted(kind)) return trace.log(" callback not found!");
  clients_.tell({kind, jobOwner_, scanner_.getHandle(), Data(text.data(), text.size())});
}

}  // namespace kiv
