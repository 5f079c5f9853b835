#pragma once
#include <optional>

#include "core/device/Connection.h"
#include "core/device/StateMachine.h"
#include "core/scanning/BpdScanAsyncDataTask.h"
#include "core/scanning/BpdScanJobTimer.h"
#include "core/scanning/BpdScannerState.h"
#include "core/scanning/Scanner.h"
#include "protocols/objectstore/ObjectStoreRequests.h"

namespace kiv {

/// The scanner of a Bpd device, driven by requests to its object store. Its states decide what an operation
/// does: see BpdScannerState.h. Many threads meet here. Who may wait for whom:
///
///   a client's thread       holds the state lock. Under it, it waits for the start worker, for its own
///                           requests, and at the last close for those in the background
///   the start worker        for its requests and for host mode. Takes no state lock
///   a request's worker      for the request before it, and the scanner's answer. Takes no state lock
///   the watchdog            for signs of life and the end signal; then it ends the job like a client. Nobody
///                           waits for it under the state lock
///   the transport's thread  for the clients, to whom it brings data, but not while one of them waits here.
///                           What it has to ask of the scanner goes out in the background
///   the clients' thread     calls them, and so waits for whatever they do: see BpdScanClients. Nobody else
///                           calls a client
class BpdScanner : public Scanner {
public:
  static constexpr char kName[] = "BpdScanner";

  BpdScanner();
  ~BpdScanner() override;

  using Scanner::doAccept;
  void doAccept(Data& data) override;

  int doOpen() override;
  int doClose() override;

  const BpdScannerState& currentState() const { return states_.current(); }
  void setCurrentState(const BpdScannerState& state) { states_.enter(state); }

  /// What the states keep with the scanner, under the state lock.
  struct Use {
    DWORD openCount = 0;
    std::atomic<bool> jobActive = false;  // a job was started and not ended; the worker clears it on failure
    LONG jobOwner = 0;
  };
  Use& getUse() { return use_; }
  BpdScanAsyncDataTask& getAsyncDataTask() { return asyncDataTask_; }
  BpdScanJobTimer& getTimer() { return timer_; }

  // For the states.

  int enterTransport();
  /// Waits for all that still uses the connection.
  void leaveTransport();
  /// Starts the job on a worker. What comes of it the clients hear by their callbacks.
  void launchJob(LONG clientId);
  /// Sets the end signal and waits for the worker.
  void giveUpStart();

  // For the tasks, on any thread.

  /// Each job has its own: who waits for the end of one wakes even when the next begins at once.
  std::shared_ptr<Event> getEndSignal();
  bool isEndingJob() { return getEndSignal()->wait(0); }
  /// Whether the scan runs on the device.
  bool isScanning();
  void setScanning(bool scanning) { scanning_ = scanning; }
  bool hasTimedOut() const { return timedOut_; }
  /// Returns when the scan does not run any more, or has timed out.
  void waitForScan();
  /// Something that this wait may be about.
  void noteChange() { changed_.set(); }
  /// Whether the clients get copies of all messages.
  bool isTracking() const { return tracking_; }
  void setTimerPhase(DWORD phase) { timer_.setPhase(phase); }
  void countDataBlock() { ++dataBlockCount_; }
  DWORD getDataBlockCount() const { return dataBlockCount_; }
  std::string getJobObjectName() const { return jobObjectName_.get(); }
  void setJobObjectName(const std::string& name) { jobObjectName_.set(name); }

  /// Answers 0 when the scanner has done it: see ObjectStoreBidiTask.
  int sendRequest(const ObjectStoreRequest& request, std::string* reply = nullptr);
  /// Nobody hears what comes of it. Where the scanner does not answer, the latest one takes the place of those that
  /// wait.
  void sendRequestInBackground(const ObjectStoreRequest& request);
  /// Tells the clients something as if the scanner had sent it.
  void injectEvent(const std::string& name);

protected:
  int doStartJob(LONG clientId, const char* parameters) override;
  int doEndJob(LONG clientId) override;
  bool doIsInJob() override { return currentState().isInJob(); }
  void doAbandonJob() override;
  void doForgetClient(LONG clientId) override;
  int doExchangeData(LONG clientId, Data& request, Data& reply) override;
  int doExchangeData(LONG clientId, Data& request) override;
  int doRegisterForAsyncData(const ClientCallback<AsyncDataCallback>& client) override;
  int doUnregisterForAsyncData(LONG clientId) override;

private:
  /// One request at a time, and the latest of those that came meanwhile.
  struct Background {
    CriticalSection lock;
    bool isOpen GUARDED_BY(lock) = false;  // when it is not, nobody adds any more
    bool isBusy GUARDED_BY(lock) = false;
    std::optional<ObjectStoreRequest> next GUARDED_BY(lock);
    std::unique_ptr<Thread> worker;
  };

  void runStart(LONG clientId);
  void startTimer(LONG clientId);
  /// The watchdog's: the job with that end signal is ended, unless its owner does so within 10 s.
  void scanJobTimeout(LONG clientId, const std::shared_ptr<Event>& endSignal);
  bool reportTimeout(const std::shared_ptr<Event>& endSignal);
  void sendInBackground();
  void track(const ObjectStoreRequest& request);

  Use use_;
  Connection bidi_;  // changes only while no worker runs
  CriticalSection exchangeLock_;
  CriticalSection jobLock_;  // guards which job it is: the watchdog of an earlier one may be late
  std::shared_ptr<Event> endSignal_ = std::make_shared<Event>();
  std::atomic<bool> scanning_ = false, timedOut_ = false, tracking_ = false;
  Event changed_{false};
  std::atomic<DWORD> dataBlockCount_ = 0;
  Guarded<std::string> jobObjectName_;
  BpdScanAsyncDataTask asyncDataTask_{*this};
  BpdScanJobTimer timer_;
  Background background_;
  std::unique_ptr<Thread> startWorker_;
  StateMachine<BpdScanner, BpdScannerState> states_;
};

}  // namespace kiv
