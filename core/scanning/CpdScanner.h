#pragma once
#include "core/device/Connection.h"
#include "core/device/StateMachine.h"
#include "core/scanning/CpdLeftovers.h"
#include "core/scanning/CpdScannerState.h"
#include "core/scanning/Scanner.h"
#include "framework/threads/Event.h"
#include "protocols/bytes/Notification.h"

namespace kiv {

/// The scanner of a Cpd device. Its states decide what an operation does, and where the data goes that
/// arrives: see CpdScannerState.h.
class CpdScanner : public Scanner {
public:
  static constexpr char kName[] = "CpdScanner";

  CpdScanner();

  // On the transport's thread, which never waits for the state lock.

  using Scanner::doAccept;
  void doAccept(Data& data) override { currentState().doAccept(*this, data); }
  int doOnConnectionLost() override;

  int doOpen() override;
  int doClose() override;

  const CpdScannerState& currentState() const { return states_.current(); }
  void setCurrentState(const CpdScannerState& state) { states_.enter(state); }
  /// Leaves a state that the transport's thread may leave at the same time: only one of both succeeds.
  bool replaceState(const CpdScannerState& expected, const CpdScannerState& next) {
    return states_.replace(expected, next);
  }

  /// What the states keep with the scanner, under the state lock.
  struct Use {
    DWORD openCount = 0;
    Connection bidi;  // open as long as the scanner is
  };
  Use& getUse() { return use_; }
  std::shared_ptr<CpdLeftovers> getLeftovers();
  /// Set when a canceled scan has ended.
  Event& getCancelEvent() { return cancelEvent_; }
  DWORD getCancelWaitDuration() const;

  bool performanceNotificationsEnabled() const { return performanceNotifications_; }
  /// Tells the clients of the printer in the same device, when somebody uses it.
  void sendPerformanceNotification(Notification& notification);

protected:
  int doStartJob(LONG clientId, const char* parameters) override;
  int doEndJob(LONG clientId) override;
  int doCancelJob(LONG clientId) override;
  bool doIsInJob() override { return currentState().isInJob(); }
  void doLeaveJob() override { isLeft_ = true; }
  void doAbandonJob() override;
  int doExchangeData(LONG clientId, Data& request, Data& reply) override;
  int doExchangeData(LONG clientId, Data& request) override;
  int doRegisterForAsyncData(const ClientCallback<AsyncDataCallback>& client) override;
  int doUnregisterForAsyncData(LONG clientId) override;
  int doGetCurrentState(LONG& state) override;

private:
  const DWORD cancelWaitDuration_;
  const bool performanceNotifications_;
  std::atomic<bool> isLeft_ = false;  // by the job's owner
  Event cancelEvent_{false};
  Use use_;
  StateMachine<CpdScanner, CpdScannerState> states_;
};

}  // namespace kiv
