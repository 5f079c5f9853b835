/*
 * Answers a Bpd scanner's operations according to the state it is in. The states are constants
 * shared by the scanners; what differs from one scanner to the next, such as the open count, the
 * active job and its owner, lives in the scanner's getUse(). The first open enters the transport
 * and the last close leaves it, while those between only change the count. Starting a job moves
 * the scanner from Open to Scanning, and the owner's end brings it back, unless that end fails
 * while the job is still active.
 */
#include "core/scanning/BpdScannerState.h"

#include "core/device/DeviceCall.h"
#include "core/scanning/BpdScanEndJobTask.h"
#include "core/scanning/BpdScanJobSettings.h"
#include "core/scanning/BpdScanner.h"
#include "protocols/properties/TagMap.h"

namespace kiv {
namespace {

class BpdScannerClosed : public BpdScannerState {
public:
  BpdScannerClosed() : BpdScannerState("BpdScannerClosed") {}

private:
  int doOpen(BpdScanner& scanner) const override;
  int doClose(BpdScanner& scanner) const override;
  // Goes past BpdScannerState's version, which would hand the client to the async data task of a
  // scanner nobody has open.
  int doRegisterForAsyncData(BpdScanner& scanner, const Client& client) const override {
    return ScannerState::doRegisterForAsyncData(scanner, client);
  }
  int doUnregisterForAsyncData(BpdScanner& scanner, LONG clientId) const override {
    return ScannerState::doUnregisterForAsyncData(scanner, clientId);
  }
};

class BpdScannerOpen : public BpdScannerState {
public:
  BpdScannerOpen() : BpdScannerState("BpdScannerOpen") {}

private:
  int doStartJob(BpdScanner& scanner, LONG clientId, const char* parameters) const override;
  using BpdScannerState::doExchangeData;
  // The using declaration above keeps the base's overloads visible, which this override would
  // otherwise hide.
  int doExchangeData(BpdScanner& scanner, LONG clientId, Data& request) const override;
};

class BpdScannerScanning : public BpdScannerState {
public:
  BpdScannerScanning() : BpdScannerState("BpdScannerScanning") {}

private:
  bool isInJob() const override { return true; }
  int doEndJob(BpdScanner& scanner, LONG clientId) const override;
};

class BpdScannerScanCanceled : public BpdScannerState {
public:
  BpdScannerScanCanceled() : BpdScannerState("BpdScannerScanCanceled") {}

private:
  bool isInJob() const override { return true; }
  int doEndJob(BpdScanner& scanner, LONG clientId) const override;
};

const BpdScannerClosed kClosed;
const BpdScannerOpen kOpen;
const BpdScannerScanning kScanning;
[[maybe_unused]] const BpdScannerScanCanceled kScanCanceled;

}  // namespace

const BpdScannerState& BpdScannerState::closed() {
  return kClosed;
}

const BpdScannerState& BpdScannerState::open() {
  return kOpen;
}

int BpdScannerState::refuse(const char* operation, BpdScanner& scanner) const {
  log(category::kServer, kLogDetail, [&] {
    return StringBuilder("BpdScannerState::")
           << operation << "(handle=" << scanner.getHandle() << ") rc=QEN_ERROR_INVALID_FUNCTION.";
  });
  return ERROR_INVALID_FUNCTION;
}

// Serves the opens after the first. Closed has its own doOpen, which sets the count to 1, so a
// second open brings it to 2 and leaves transport and state alone.
int BpdScannerState::doOpen(BpdScanner& scanner) const {
  ++scanner.getUse().openCount;
  logCall("doOpen", scanner, isInJob() ? " rc=QEN_ERROR_SUCCESS." : " rc=0");
  return ERROR_SUCCESS;
}

int BpdScannerState::doClose(BpdScanner& scanner) const {
  TraceScope trace(category::kServer, [&] { return describe("doClose", scanner); });
  // Closed overrides doClose, so the count is at least 1 here. After two opens the first close
  // leaves 1 and keeps the state, even in a job; the second leaves 0 and goes on to the transport.
  // Below zero a DWORD would wrap and pass for many opens.
  DWORD openCount = --scanner.getUse().openCount;
  trace.log([=] { return StringBuilder(openCount ? " openCount=" : " opencount=") << openCount; });
  if (openCount > 0) return trace.result(ERROR_SUCCESS);
  scanner.leaveTransport();
  scanner.setCurrentState(kClosed);
  return trace.result(ERROR_SUCCESS);
}

int BpdScannerState::doRegisterForAsyncData(BpdScanner& scanner, const Client& client) const {
  logCall("doRegisterForAsyncData", scanner);
  return scanner.getAsyncDataTask().registerClient(client);
}

int BpdScannerState::doUnregisterForAsyncData(BpdScanner& scanner, LONG clientId) const {
  logCall("doUnregisterForAsyncData", scanner);
  return scanner.getAsyncDataTask().unregisterClient(clientId);
}

namespace {

int BpdScannerClosed::doOpen(BpdScanner& scanner) const {
  TraceScope trace(category::kServer, [&] { return describe("doOpen", scanner); });
  // A transport that cannot be entered leaves the state Closed and the count untouched, so the
  // next open tries again.
  if (int code = scanner.enterTransport()) return trace.result(code);
  scanner.getUse().openCount = 1;
  scanner.setCurrentState(kOpen);
  return trace.result(ERROR_SUCCESS);
}

// Succeeds without touching the count, which must not go below zero.
int BpdScannerClosed::doClose(BpdScanner& scanner) const {
  return TraceScope(category::kServer, [&] { return describe("doClose", scanner); }).result(ERROR_SUCCESS);
}

int BpdScannerOpen::doStartJob(BpdScanner& scanner, LONG clientId, const char* parameters) const {
  TraceScope trace(category::kServer, [&] {
    return StringBuilder("BpdScannerOpen::doStartJob((handle=")
           << scanner.getHandle() << ", clientId=" << clientId;
  });
  if (parameters)
    log(category::kServer, kLogDetail,
        [&] { return describe("doStartJob", scanner) << " parameters=" << parameters; });
  // Checked before anything changes, so a refused start leaves state and job as they were.
  if (scanner.getUse().jobActive) return trace.result(ERROR_BUSY);
  // Must come before the launch: the worker would otherwise race with this change and might find
  // the scanner still Open.
  scanner.setCurrentState(kScanning);
  int code = guard([&] { scanner.launchJob(clientId); });
  if (code != ERROR_SUCCESS) {
    // A jobActive left true would make the next start answer ERROR_BUSY, although nothing was
    // launched.
    scanner.getUse().jobActive = false;
    scanner.setCurrentState(kOpen);
  }
  return trace.result(code);
}

/// One setting for the client's next scan; the scanner gets it with the job.
int BpdScannerOpen::doExchangeData(BpdScanner& scanner, LONG clientId, Data& request) const {
  TraceScope trace(category::kServer, [&] { return describe("doExchangeData", scanner, clientId); });
  std::string text(reinterpret_cast<const char*>(request.data()), request.size()), name, value;
  // The request may or may not carry a closing NUL. For <0>Track</0><1>1</1> and a NUL, 21 bytes,
  // find() gives 20 and the NUL goes; without one it gives npos, and the minimum keeps the whole
  // text.
  text.resize(std::min(text.find('\0'), text.size()));
  getTagValue(text, "0", name);
  getTagValue(text, "1", value);
  BpdScanJobSettings::getInstance().replaceValue(scanner.getHandle(), clientId, name, value);
  return trace.result(ERROR_SUCCESS);
}

/// Answers 87: only its owner may end a job.
int refuseOthers(const char* operation, BpdScanner& scanner, const char* reason) {
  return TraceScope(category::kServer,
                    [&] {
                      return describeStateCall(operation, scanner)()
                             << reason << "expected: " << scanner.getUse().jobOwner;
                    })
      .result(ERROR_INVALID_PARAMETER);
}

/// A start that failed has left no job on the scanner: then it may refuse all it is asked here.
int BpdScannerScanning::doEndJob(BpdScanner& scanner, LONG clientId) const {
  TraceScope trace(category::kServer, [&] { return describe("doEndJob", scanner, clientId); });
  // A reference, so that the check of jobActive below sees its value after the end task has run.
  BpdScanner::Use& use = scanner.getUse();
  if (clientId != use.jobOwner)
    return trace.result(refuseOthers("BpdScannerScanning::doEndJob", scanner, " invalid client Id, "));
  // Comes first, so that a start still under way is given up instead of being waited for.
  scanner.giveUpStart();
  // Settings hold for one scan only. They go even if the end fails below.
  BpdScanJobSettings::getInstance().erase(clientId);
  // Only a scan that is running and in time is canceled; one that has timed out or is already over
  // is just ended. For a cancel the timer runs on until the task is through.
  bool cancel = scanner.isScanning() && !scanner.hasTimedOut();
  if (!cancel) scanner.getTimer().stop();
  int code = guard([&] { return BpdScanEndJobTask(scanner, cancel).doExecute(); });
  scanner.getTimer().stop();
  scanner.setScanning(false);
  if (code != ERROR_SUCCESS) scanner.injectEvent("Scanner.CommError");
  // With the job still active the state stays Scanning and the owner stays the same, so he can try
  // the end again. Without one the scanner becomes free, though the caller still gets the code.
  if (code != ERROR_SUCCESS && use.jobActive) return trace.result(code);
  use.jobActive = false;
  scanner.setCurrentState(kOpen);
  return trace.result(code);
}

int BpdScannerScanCanceled::doEndJob(BpdScanner& scanner, LONG clientId) const {
  TraceScope trace(category::kServer, [&] { return describe("doEndJob", scanner, clientId); });
  if (clientId != scanner.getUse().jobOwner)
    return trace.result(refuseOthers("BpdScannerScanCanceled::doEndJob", scanner, ", "));
  scanner.setCurrentState(kOpen);
  return trace.result(ERROR_SUCCESS);
}

}  // namespace
}  // namespace kiv
