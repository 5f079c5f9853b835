#include "core/BpdScanAsyncDataTask.h"

#include <deque>

#include "core/BpdScanner.h"
#include "framework/Logger.h"
#include "protocols/ObjectStoreRequests.h"

namespace kiv {
namespace {

constexpr char kCommError[] = "Scanner.CommError";

std::string_view view(const Data& block) {
  return {reinterpret_cast<const char*>(block.data()), block.size()};
}

/// The lock under which clients are called, for a scope. What was injected meanwhile comes at its end.
class Turn {
public:
  Turn() { EnterCriticalSection(&lock_.section); }
  ~Turn() {
    LeaveCriticalSection(&lock_.section);
    tellInjected();
  }
  Turn(const Turn&) = delete;
  Turn& operator=(const Turn&) = delete;

  static void inject(std::function<void()> delivery) {
    injected_.change([&](auto& all) { all.push_back(std::move(delivery)); });
    tellInjected();
  }

private:
  using Deliveries = std::deque<std::function<void()>>;

  struct Lock {
    Lock() { InitializeCriticalSection(&section); }
    ~Lock() { DeleteCriticalSection(&section); }
    CRITICAL_SECTION section;
  };

  /// Whoever has the lock looks here again after leaving it, so nothing is left behind.
  static void tellInjected() {
    while (!injected_.change([](auto& all) { return all.empty(); })) {
      if (!TryEnterCriticalSection(&lock_.section)) return;
      for (auto& deliver : injected_.change([](auto& all) { return std::exchange(all, {}); })) guard(deliver);
      LeaveCriticalSection(&lock_.section);
    }
  }

  static inline Lock lock_;
  static inline Guarded<Deliveries> injected_;
};

}  // namespace

int BpdScanAsyncDataTask::registerClient(const Client& client) {
  TraceScope trace(category::kServer, [&] {
    return StringBuilder("BpdScanAsyncDataTask::registerClient() clientId=")
           << client.clientId << " dataMask=0x" << StringBuilder(uint32_t{client.mask}, 16).str();
  });
  Turn callbacks;
  if (!client.callback || clients_.find(client.clientId)) return trace.result(ERROR_INVALID_PARAMETER);
  CriticalSectionLock lock(lock_);
  clients_.put(client);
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
  Turn callbacks;
  clients_.remove(clientId);
  if (clients_.isEmpty()) forgetClients();
  return trace.result(ERROR_SUCCESS);
}

void BpdScanAsyncDataTask::forgetClients() {
  CriticalSectionLock lock(lock_);
  clients_.clear();
  if (!std::exchange(isListening_, false)) return;
  log(category::kServer, kLogDetail, "BpdScanAsyncDataTask::unregisterClient() detaching as observer");
  detachFrom(scanner_);
}

void BpdScanAsyncDataTask::resetJob(LONG owner) {
  jobEnd_ = scanComplete_ = false;
  blockCount_ = byteCount_ = 0;
  jobOwner_ = owner;
}

void BpdScanAsyncDataTask::reportDataTimeout() {
  if (!isJobActive()) return;
  doScanAlertCallbacks(JOB_EVENT, "Job.DataTimeout");
  doScanAlertCallbacks(JOB_EVENT, "Scan.Error");
  markJobDone();
  finishJobIfComplete();
}

void BpdScanAsyncDataTask::finishJobIfComplete() {
  if (!isJobActive()) doScanAlertCallbacks(JOB_EVENT, "Job.End");
}

/// What cannot be read, or what a client raises, ends that delivery only.
void BpdScanAsyncDataTask::update(Data& block) {
  guard([&] { updateClients(block); });
}

void BpdScanAsyncDataTask::inject(const std::string& block) {
  Turn::inject([this, block, held = scanner_.hold()] {
    Data data(block);
    update(data);
  });
}

void BpdScanAsyncDataTask::updateClients(Data& block) {
  if (block.size() == 0) {
    if (block.getStatus() == ERROR_SUCCESS) return;
    scanner_.setTimerPhase(BpdScanJobTimer::READ_ERROR);
    if (scanner_.isTracking())
      doScanAlertCallbacks(JOB_EVENT, (StringBuilder("Read Error=") << block.getStatus()).str());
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
    if (isScanning) doScanAlertCallbacks(JOB_EVENT, event.name);
  };
  switch (event.code) {
    case ScanEvent::kScanData:
      scanner_.setTimerPhase(BpdScanJobTimer::SCAN_DATA);
      handleScanData(isScanning ? block.data() + event.end : nullptr,
                     static_cast<DWORD>(block.size() - event.end));
      return scanner_.countDataBlock();
    case ScanEvent::kJobStart:
      if (isScanning) jobEnd_ = false;
      return tellInScan();
    case ScanEvent::kJobEnd:
      jobEnd_ = true;
      return finishJobIfComplete();
    case ScanEvent::kPageStart:
      scanner_.setTimerPhase(BpdScanJobTimer::PAGE_START);
      return tellInScan();
    case ScanEvent::kPageEnd:
      scanner_.setTimerPhase(BpdScanJobTimer::PAGE_END);
      return tellInScan();
    default:
      doScanAlertCallbacks(event.name == kCommError ? SCAN_EVENT : JOB_EVENT, event.name);
  }
}

/// Data that comes outside a scan is only counted: the bytes are null.
void BpdScanAsyncDataTask::handleScanData(const BYTE* bytes, DWORD size) {
  byteCount_ += size;
  ++blockCount_;
  log(category::kBidi, kLogDetail, [&] {
    return StringBuilder("BpdScanAsyncDataTask::updateClients: data callback ")
           << DWORD{blockCount_} << ", size " << size << ", bytes " << DWORD{byteCount_};
  });
  if (!bytes) return;
  TraceScope trace(category::kServer, "BpdScanAsyncDataTask::handleScanDataCallbacks()");
  if (!tell(DATA, bytes, size))
    log(category::kServer, kLogDetail, "BpdScanAsyncDataTask::handleScanDataCallbacks: callback not found!");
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
    if (event.detail == "ADF") doScanAlertCallbacks(JOB_EVENT, "Job.AdfEvent");
    if (event.detail == "Flatbed") doScanAlertCallbacks(JOB_EVENT, "Job.FlatbedEvent");
  } else if (event.detail == "Warming") {
    scanner_.setTimerPhase(BpdScanJobTimer::WARMING);
    doScanAlertCallbacks(SCAN_EVENT, "Lamp.Warming");
    return false;
  } else if (event.detail == "Wait Next Original") {
    scanner_.sendRequestInBackground(makeCallMethodMessage(event.objectName + ".scanJob", "done"));
    return false;
  } else if (event.detail == "Complete") {
    scanComplete_ = true;
    finishJobIfComplete();
  }
  return true;
}

void BpdScanAsyncDataTask::doScanAlertCallbacks(Kind kind, std::string_view text) {
  TraceScope trace(category::kServer, "BpdScanAsyncDataTask::doScanAlertCallbacks()");
  if (!tell(kind, reinterpret_cast<const BYTE*>(text.data()), static_cast<DWORD>(text.size())))
    trace.log(" callback not found!");
}

bool BpdScanAsyncDataTask::tell(Kind kind, const BYTE* bytes, DWORD size) {
  Turn callbacks;
  bool isTold = false;
  clients_.forEach([&](const Client& client) {
    if (!(client.mask & kind)) return;
    isTold = true;
    int answer = client.callback(client.clientId, jobOwner_, scanner_.getHandle(), kind, bytes, size);
    if (kind != DATA) return;
    log(category::kServer, kLogDetail, [&] {
      return StringBuilder("BpdScanAsyncDataTask::handleScanDataCallbacks() scan data cliendID=")
             << client.clientId;
    });
    log(category::kServer, kLogDetail, [&] {
      return StringBuilder("BpdScanAsyncDataTask::handleScanDataCallbacks() callback returned ") << answer;
    });
  });
  return isTold;
}

}  // namespace kiv
