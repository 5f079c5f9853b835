#pragma once
#include "core/device/Task.h"
#include "core/scanning/BpdScanClients.h"
#include "protocols/objectstore/ObjectStoreReplies.h"

namespace kiv {

class BpdScanner;

/// Tells the clients of a Bpd scanner what it sends, and what its host side has to say. Lives as long as the
/// scanner; attached to it while there are clients.
class BpdScanAsyncDataTask : public Task, public Observer {
public:
  using Client = BpdScanClients::Client;

  explicit BpdScanAsyncDataTask(BpdScanner& scanner);

  /// Answers 87 for a client that is registered already, or without a callback.
  int registerClient(const Client& client);
  int unregisterClient(LONG clientId);
  /// For the last close: nobody is called any more.
  void forgetClients();
  BpdScanClients& getClients() { return clients_; }

  // A job is over when the scanner has sent its end marker and reported it complete, in any order.

  void resetJob(LONG owner);
  void markJobDone();
  bool isJobActive() const { return !jobEnd_ || !scanComplete_; }
  void reportDataTimeout();

  using Observer::update;
  /// Takes a block of the scanner, or of its host side, which is told like one. Waits for nobody.
  void update(Data& block) override;

private:
  void stopListening() NEEDS_LOCK(lock_);
  void updateClients(Data& block);
  void handleScanEvent(const ScanEvent& event, Data& block);
  void handleScanData(Data& block, size_t begin, bool isScanning);
  void handleEventMessage(std::string_view message);
  /// Whether the clients get the detail as well.
  bool handleJobState(const EventMessage& event);
  void finishJobIfComplete();
  void doScanAlertCallbacks(ScanDataKind kind, std::string_view text);

  BpdScanner& scanner_;
  BpdScanClients clients_;
  CriticalSection lock_;
  bool isListening_ GUARDED_BY(lock_) = false;
  std::atomic<bool> jobEnd_ = false, scanComplete_ = false;
  std::atomic<DWORD> blockCount_ = 0, byteCount_ = 0;
  std::atomic<LONG> jobOwner_ = 0;
};

}  // namespace kiv
