/*
 * Runs a scan job as a walk through states: a start writes the go command, arriving blocks go to
 * the registered clients, and a status block or a lost connection ends the scan. Client operations
 * come under the state lock, while doAccept and doOnConnectionLost come on the transport's thread
 * without it. Both sides therefore leave Scanning through replaceState, and whoever loses passes
 * the call on to the state that won. A cancel writes an abort, and the end of the job then waits
 * for the cancel event that the transport's thread sets. What may still arrive from an earlier
 * scan or exchange is kept track of in the leftovers, which see each block of a job before the
 * clients do.
 */
#include "core/scanning/CpdScannerState.h"

#include "api/Events.h"
#include "core/scanning/CpdScanBidiTask.h"
#include "core/scanning/CpdScanner.h"
#include "core/scanning/CpdScannerAsyncDataManager.h"
#include "framework/devices/TransportNames.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/esc/EscCommands.h"

namespace kiv {
namespace {

void tellPerformance(CpdScanner& scanner, PerformanceNotification id) {
  if (!scanner.performanceNotificationsEnabled()) return;
  Notification notification{0, SCANNER_PERFORMANCE_NOTIFICATIONS, id, Data()};
  scanner.sendPerformanceNotification(notification);
}

/// What a client raises ends that delivery, never the transport's thread.
void tellClients(CpdScanner& scanner, const Data& data) {
  guard([&] { CpdScannerAsyncDataManager::getInstance().accept(scanner.getHandle(), data); });
}

bool isStatus(const Data& data) {
  return PStatusEscCommand().isA(data);
}

class CpdScannerClosed : public CpdScannerState {
public:
  CpdScannerClosed() : CpdScannerState("CpdScannerClosed") {}

private:
  void doEnterState(CpdScanner& scanner) const override;
  int doOpen(CpdScanner& scanner) const override;
  int doClose(CpdScanner& scanner) const override;
  // Goes past CpdScannerState, which would register with the manager, to the base class. A closed
  // scanner thus refuses listeners instead of collecting them.
  int doRegisterForAsyncData(CpdScanner& scanner, const Client& client) const override {
    return ScannerState::doRegisterForAsyncData(scanner, client);
  }
  int doUnregisterForAsyncData(CpdScanner& scanner, LONG clientId) const override {
    return ScannerState::doUnregisterForAsyncData(scanner, clientId);
  }
};

class CpdScannerOpen : public CpdScannerState {
public:
  CpdScannerOpen() : CpdScannerState("CpdScannerOpen") {}

private:
  void doEnterState(CpdScanner& scanner) const override;
  int doStartJob(CpdScanner& scanner, LONG clientId, const char* parameters) const override;
  int doExchangeData(CpdScanner& scanner, LONG clientId, Data& request, Data& reply) const override;
  int doExchangeData(CpdScanner& scanner, LONG clientId, Data& request) const override;
  int doRegisterForAsyncData(CpdScanner& scanner, const Client& client) const override;
  int doUnregisterForAsyncData(CpdScanner& scanner, LONG clientId) const override;
  // Between jobs a block goes neither through the leftovers nor to the clients registered for scan
  // data.
  void doAccept(CpdScanner& scanner, Data& data) const override { scanner.notify(data); }
};

class CpdScannerInJob : public CpdScannerState {
protected:
  using CpdScannerState::CpdScannerState;
  bool isInJob() const override { return true; }
};

// Has no doEndJob of its own, so ending a job whose scan still runs is refused with 1. The owner
// has to wait for the status or cancel first.
class CpdScannerScanning : public CpdScannerInJob {
public:
  CpdScannerScanning() : CpdScannerInJob("CpdScannerScanning") {}

private:
  StringBuilder describe(const char* operation, CpdScanner& scanner) const override;
  void doEnterState(CpdScanner& scanner) const override;
  int doCancelJob(CpdScanner& scanner) const override;
  void doAccept(CpdScanner& scanner, Data& data) const override;
  int doOnConnectionLost(CpdScanner& scanner) const override;
};

class CpdScannerCancel : public CpdScannerInJob {
public:
  CpdScannerCancel() : CpdScannerInJob("CpdScannerCancel") {}

private:
  void doEnterState(CpdScanner& scanner) const override;
  int doEndJob(CpdScanner& scanner, LONG clientId) const override;
  // The abort was already sent on entering this state, so a further cancel writes nothing.
  int doCancelJob(CpdScanner&) const override { return ERROR_SUCCESS; }
  void doAccept(CpdScanner& scanner, Data& data) const override;
  int doOnConnectionLost(CpdScanner& scanner) const override;
};

// Has no doAccept of its own either: blocks that arrive after the end of the scan get the refusal
// of CpdScannerState::doAccept and do not reach the clients.
class CpdScannerEndJobPending : public CpdScannerInJob {
public:
  CpdScannerEndJobPending() : CpdScannerInJob("CpdScannerEndJobPending") {}

private:
  void doEnterState(CpdScanner& scanner) const override;
  int doEndJob(CpdScanner& scanner, LONG clientId) const override;
  int doCancelJob(CpdScanner& scanner) const override;
};

// One constant object per state serves all scanners. What belongs to a single scanner has to live
// in CpdScanner, which is passed to each call.
const CpdScannerClosed kClosed;
const CpdScannerOpen kOpen;
const CpdScannerScanning kScanning;
const CpdScannerCancel kCancel;
const CpdScannerEndJobPending kEndJobPending;

}  // namespace

const CpdScannerState& CpdScannerState::closed() {
  return kClosed;
}

const CpdScannerState& CpdScannerState::open() {
  return kOpen;
}

int CpdScannerState::refuse(const char* operation, CpdScanner& scanner) const {
  // Changes only the spacing of the log line. The answer is the same for each operation.
  const bool isLoss = std::string_view(operation) == "doOnConnectionLost";
  log(category::kServer, kLogDetail, [&] {
    return StringBuilder(name_) << "::" << operation << "(handle=" << scanner.getHandle()
                                << (isLoss ? " " : "") << "rc=QEN_ERROR_INVALID_FUNCTION.";
  });
  return ERROR_INVALID_FUNCTION;
}

int CpdScannerState::doOpen(CpdScanner& scanner) const {
  // Reached only when the connection is already open, as CpdScannerClosed has its own doOpen. A
  // second client takes the count from 1 to 2 and nothing is opened.
  DWORD openCount = ++scanner.getUse().openCount;
  log(category::kServer, kLogDetail,
      [&] { return describe("doOpen", scanner) << " new openCount=" << openCount; });
  return ERROR_SUCCESS;
}

int CpdScannerState::doClose(CpdScanner& scanner) const {
  CpdScanner::Use& use = scanner.getUse();
  // The count is unsigned, so without this check a close at 0 would wrap to the largest DWORD and
  // the scanner would stay open.
  if (use.openCount > 0) --use.openCount;
  log(category::kServer, kLogDetail,
      [&] { return describe("doClose", scanner) << " new openCount=" << use.openCount; });
  if (use.openCount > 0) return ERROR_SUCCESS;
  // The code is kept for the caller, but a failed close still leads to Closed, so the next open
  // starts with a new connection.
  int code = use.bidi.close();
  use.bidi.reset();
  scanner.setCurrentState(kClosed);
  return code;
}

int CpdScannerState::doRegisterForAsyncData(CpdScanner& scanner, const Client& client) const {
  return CpdScannerAsyncDataManager::getInstance().registerForAsyncData(scanner.getHandle(), client);
}

int CpdScannerState::doUnregisterForAsyncData(CpdScanner& scanner, LONG clientId) const {
  return CpdScannerAsyncDataManager::getInstance().unregisterForAsyncData(scanner.getHandle(), clientId);
}

// Serves the states that expect no data, Closed and EndJobPending. As there is no return value,
// the refusal travels in the status of the data.
void CpdScannerState::doAccept(CpdScanner& scanner, Data& data) const {
  log(category::kServer, kLogDetail, [&] {
    return StringBuilder("CpdScannerState::doAccept(Scanner,Data) handle=") << scanner.getHandle();
  });
  data.setStatus(ERROR_INVALID_FUNCTION);
}

namespace {

void CpdScannerClosed::doEnterState(CpdScanner& scanner) const {
  logCall("doEnterState", scanner);
  scanner.getUse().openCount = 0;
}

int CpdScannerClosed::doOpen(CpdScanner& scanner) const {
  TraceScope trace(category::kServer, [&] { return describe("doOpen", scanner); });
  Connection bidi(scanner, connection::kBidi);
  // Opens into a local object first. If that fails, the scanner keeps its state and its count, and
  // the next open tries again.
  if (int code = bidi.open()) return trace.result(code);
  // The connection must be in place before the state changes, because CpdScannerOpen uses it
  // without checking.
  scanner.getUse().bidi = std::move(bidi);
  scanner.setCurrentState(kOpen);
  scanner.getUse().openCount = 1;
  return trace.result(ERROR_SUCCESS);
}

int CpdScannerClosed::doClose(CpdScanner& scanner) const {
  logCall("doClose", scanner);
  return ERROR_SUCCESS;
}

void CpdScannerOpen::doEnterState(CpdScanner& scanner) const {
  logCall("doEnterState", scanner);
  scanner.notify(static_cast<int>(scanner.getHandle()), name_);
}

/// Stands in the settings while a scan runs. Who starts one and finds it follows a host that was killed in a scan: the
/// scanner may still have the rest of that picture.
class ScanMark {
public:
  // One value per device: handle 8593 gives "ScansOn8593".
  explicit ScanMark(CpdScanner& scanner) : name_("ScansOn" + std::to_string(scanner.getHandle())) {}
  // Only the presence of the value counts. The number read is thrown away.
  bool isThere() const {
    DWORD value;
    return LocalizedSettings().getLong(kKey, name_, value, kProductKey);
  }
  void set() const { LocalizedSettings().setLong(kKey, name_, 1, kProductKey); }
  void remove() const { LocalizedSettings().deleteValue(kKey, name_, kProductKey); }

private:
  static constexpr char kKey[] = "Settings\\";
  const std::string name_;
};

/// The scanner may answer before the write returns.
int CpdScannerOpen::doStartJob(CpdScanner& scanner, LONG, const char*) const {
  TraceScope trace(category::kServer, [&] { return describe("doStartJob", scanner); });
  // Must come before the write: in Open, an early block would miss the clients and an early status
  // would not end the scan.
  scanner.setCurrentState(kScanning);
  Connection& bidi = scanner.getUse().bidi;
  HScanGoEscCommand command;
  const ScanMark mark(scanner);
  // Has to be asked before part, which deals with what the leftovers expect, and before this scan
  // sets the mark itself.
  if (mark.isThere()) scanner.getLeftovers()->expectRestOfScan();
  // If this fails, the go command is not written, and its code becomes the answer to the client.
  // The next start tries again.
  int code = scanner.getLeftovers()->part(bidi);
  if (code == ERROR_SUCCESS) code = bidi.write(command);
  // Marks only a scan that the scanner was told to start. The end of the job, which removes the
  // mark, needs the state lock and so cannot overtake this line. After a failure an older mark
  // stays, and the next start finds it again.
  if (code == ERROR_SUCCESS)
    mark.set();
  else
    scanner.setCurrentState(kOpen);
  return trace.result(code);
}

int CpdScannerOpen::doExchangeData(CpdScanner& scanner, LONG, Data& request, Data& reply) const {
  TraceScope trace(category::kServer, [&] { return describe("doExchangeData", scanner); });
  const int code = CpdScanBidiTask(scanner, *scanner.getUse().bidi, request, reply).doExecute();
  // The answer may still come after the time is up. The leftovers have to know, or the next scan
  // would take it for its own data.
  if (code == ERROR_TIMEOUT) scanner.getLeftovers()->expectAnswer();
  return trace.result(code);
}

int CpdScannerOpen::doExchangeData(CpdScanner& scanner, LONG, Data& request) const {
  TraceScope trace(category::kServer, [&] { return describe("doExchangeData", scanner); });
  return trace.result(scanner.getUse().bidi.write(request));
}

int CpdScannerOpen::doRegisterForAsyncData(CpdScanner& scanner, const Client& client) const {
  logCall("doRegisterForAsyncData", scanner);
  return CpdScannerState::doRegisterForAsyncData(scanner, client);
}

int CpdScannerOpen::doUnregisterForAsyncData(CpdScanner& scanner, LONG clientId) const {
  logCall("doUnregisterForAsyncData", scanner);
  return CpdScannerState::doUnregisterForAsyncData(scanner, clientId);
}

StringBuilder CpdScannerScanning::describe(const char* operation, CpdScanner& scanner) const {
  return StringBuilder(name_) << "::" << operation << "() handle=" << scanner.getHandle();
}

void CpdScannerScanning::doEnterState(CpdScanner& scanner) const {
  logCall("doEnterState", scanner);
  tellPerformance(scanner, SCAN_STARTED);
}

/// The scan may end at the same moment.
int CpdScannerScanning::doCancelJob(CpdScanner& scanner) const {
  logCall("doCancelJob", scanner, ")");
  // If the scan ended first, the state is EndJobPending by now, whose doCancelJob succeeds without
  // sending an abort to a scanner that has already finished.
  if (scanner.replaceState(kScanning, kCancel)) return ERROR_SUCCESS;
  return scanner.currentState().doCancelJob(scanner);
}

void CpdScannerScanning::doAccept(CpdScanner& scanner, Data& data) const {
  // Comes before the check for a status: the late status of an earlier scan would otherwise end
  // this one.
  if (scanner.getLeftovers()->take(data)) return;
  // The state changes before the clients hear of the status, so a client who ends the job at once
  // finds EndJobPending and is not refused. When a cancel was faster, the new state takes the
  // block, and there the status wakes whoever waits for the end.
  if (isStatus(data) && !scanner.replaceState(kScanning, kEndJobPending))
    return scanner.currentState().doAccept(scanner, data);
  tellClients(scanner, data);
}

int CpdScannerScanning::doOnConnectionLost(CpdScanner& scanner) const {
  logCall("doOnConnectionLost", scanner);
  if (!scanner.replaceState(kScanning, kEndJobPending))
    return scanner.currentState().doOnConnectionLost(scanner);
  // Clients learn of the end of a scan from a status block. As the scanner can send none any more,
  // one is made up here that carries the loss.
  PStatusEscCommand status;
  status.setConnectionLost();
  tellClients(scanner, status);
  return ERROR_SUCCESS;
}

void CpdScannerCancel::doEnterState(CpdScanner& scanner) const {
  TraceScope trace(category::kServer, [&] { return describe("doEnterState", scanner) << ": "; });
  // A failed write is only logged, and the cancel still succeeds. waitForEnd repeats the abort.
  if (int code = scanner.getLeftovers()->abort(scanner.getUse().bidi))
    trace.log([=] { return StringBuilder("error writing HScanAbortEscCommand rc=") << code << "."; });
}

/// Whether the scan has ended in that time. A scanner that did not take the abort is told again.
bool waitForEnd(CpdScanner& scanner, DWORD duration) {
  constexpr DWORD kPause = 1000;
  const auto leftovers = scanner.getLeftovers();
  // Differences of tick counts stay right when the counter wraps, as they are unsigned.
  const DWORD begin = GetTickCount();
  DWORD left = duration;
  do {
    // The body runs before the time is checked, so even a duration of 0 gives one more attempt at
    // an abort that failed.
    const bool isAborted = leftovers->isAborted() || leftovers->abort(scanner.getUse().bidi) == ERROR_SUCCESS;
    // Once the abort is out, one wait covers all the time left. Otherwise it is cut into pauses:
    // with 2500 ms and an abort that keeps failing, the attempts come at about 0, 1000 and 2000
    // ms, and the last wait is 500 ms.
    if (scanner.getCancelEvent().wait(isAborted ? left : std::min(left, kPause))) return true;
    // The inner min keeps the result from wrapping below zero: of 300 ms with 320 gone, 0 is left
    // and the loop ends.
    left = duration - std::min(duration, GetTickCount() - begin);
  } while (left > 0);
  return false;
}

/// Waits under the state lock, which the scanner's answer does not need.
int CpdScannerCancel::doEndJob(CpdScanner& scanner, LONG) const {
  TraceScope trace(category::kServer, [&] { return describe("doEndJob", scanner); });
  DWORD duration = scanner.getCancelWaitDuration();
  // The leftovers learn whether the end was seen. If it was not, the job ends all the same, and
  // the rest of the picture is a matter for the next start.
  scanner.getLeftovers()->expectAfterScan(waitForEnd(scanner, duration));
  trace.log([=] { return StringBuilder("cancelWaitDuration_=") << duration << "wait over."; });
  ScanMark(scanner).remove();
  scanner.setCurrentState(kOpen);
  return trace.result(ERROR_SUCCESS);
}

void CpdScannerCancel::doAccept(CpdScanner& scanner, Data& data) const {
  // Scan data of a canceled job is dropped here. Only the status goes on to the clients.
  if (scanner.getLeftovers()->take(data) || !isStatus(data)) return;
  logCall("doAccept", scanner, ": got PStatus.");
  tellClients(scanner, data);
  // Set after the clients were told, so when the event ends the wait in doEndJob, they have
  // already heard of the end.
  scanner.getCancelEvent().set();
}

/// There will be no answer.
int CpdScannerCancel::doOnConnectionLost(CpdScanner& scanner) const {
  logCall("doOnConnectionLost", scanner);
  scanner.getCancelEvent().set();
  return ERROR_SUCCESS;
}

// Entered from the transport's thread, by a status as well as by a lost connection, and before the
// clients get the block that says so.
void CpdScannerEndJobPending::doEnterState(CpdScanner& scanner) const {
  logCall("doEnterState", scanner);
  tellPerformance(scanner, SCAN_DATA_ENDED);
}

// Needs no wait, unlike the end of a canceled job: the scan was over before this state was
// entered.
int CpdScannerEndJobPending::doEndJob(CpdScanner& scanner, LONG) const {
  TraceScope trace(category::kServer, [&] {
    return StringBuilder("CpdScannerState::doEndJob(handle=") << scanner.getHandle() << ")";
  });
  tellPerformance(scanner, SCAN_JOB_ENDED);
  ScanMark(scanner).remove();
  scanner.setCurrentState(kOpen);
  return trace.result(ERROR_SUCCESS);
}

// There is nothing left to abort. The state stays, since the owner still has to end the job.
int CpdScannerEndJobPending::doCancelJob(CpdScanner& scanner) const {
  return TraceScope(category::kServer, [&] { return describe("doCancelJob", scanner); })
      .result(ERROR_SUCCESS);
}

}  // namespace
}  // namespace kiv
