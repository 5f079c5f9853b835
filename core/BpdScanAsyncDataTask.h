#pragma once
#include "core/ClientCallback.h"
#include "core/ClientList.h"
#include "core/Task.h"
#include "protocols/ObjectStoreReplies.h"

namespace kiv {

class BpdScanner;

/// Tells the clients of a Bpd scanner what it sends, and what its host side has to say. Lives as long as the
/// scanner; attached to it while there are clients.
///
/// Clients are called under one lock for all Bpd scanners: who has unregistered on another thread is never
/// called again. The scanner's last close does not wait for it, since a client may wait for that close.
class BpdScanAsyncDataTask : public Task, public Observer {
public:
  using Client = ClientCallback<AsyncDataCallback>;
  /// Bits of the clients' masks.
  enum Kind : DWORD { DATA = 0x1000, JOB_EVENT = 0x2000, SCAN_EVENT = 0x4000 };

  explicit BpdScanAsyncDataTask(BpdScanner& scanner) : scanner_(scanner) {}

  /// Answers 87 for a client that is registered already, or without a callback.
  int registerClient(const Client& client);
  int unregisterClient(LONG clientId);
  /// For the last close: nobody is called any more.
  void forgetClients();

  // A job is over when the scanner has sent its end marker and reported it complete, in any order.

  void resetJob(LONG owner);
  void markJobDone() { jobEnd_ = scanComplete_ = true; }
  bool isJobActive() const { return !jobEnd_ || !scanComplete_; }
  void reportDataTimeout();

  using Observer::update;
  void update(Data& block) override;
  /// The same for a block from the host side, but never waits for a client: while one is being told
  /// something, perhaps by a thread that waits for this one, it is left to the thread that tells him.
  void inject(const std::string& block);

private:
  void updateClients(Data& block);
  void handleScanEvent(const ScanEvent& event, Data& block);
  void handleScanData(const BYTE* bytes, DWORD size);
  void handleEventMessage(std::string_view message);
  /// Whether the clients get the detail as well.
  bool handleJobState(const EventMessage& event);
  void finishJobIfComplete();
  void doScanAlertCallbacks(Kind kind, std::string_view text);
  /// Answers whether anybody wants it.
  bool tell(Kind kind, const BYTE* bytes, DWORD size);

  BpdScanner& scanner_;
  ClientList<Client> clients_;
  CriticalSection lock_;  // guards the flag
  bool isListening_ = false;
  std::atomic<bool> jobEnd_ = false, scanComplete_ = false;
  std::atomic<DWORD> blockCount_ = 0, byteCount_ = 0;
  std::atomic<LONG> jobOwner_ = 0;
};

}  // namespace kiv
