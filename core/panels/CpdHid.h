#pragma once
#include "core/device/Connection.h"
#include "core/device/StateMachine.h"
#include "core/panels/CpdHidState.h"
#include "core/panels/Hid.h"

namespace kiv {

/// The button panel of a Cpd device. Its states decide what an operation does: see CpdHidState.h. What it
/// sends goes to the managers of reports and notifications, in any state.
class CpdHid : public Hid {
public:
  static constexpr char kName[] = "CpdHid";

  CpdHid();

  // On the transport's thread: a notification, a report, and the end of the connection.

  int doHook(Notification& notification) override;
  using Hid::doAccept;
  void doAccept(Data& report) override;
  int doOnConnectionLost() override;

  int doOpen() override;
  int doClose() override;

  void changeState(const CpdHidState& state) { states_.enter(state); }

  /// What the states keep with the panel, under the state lock.
  struct Use {
    DWORD openCount = 0;
    Connection alert;  // open as long as the panel is
  };
  Use& getUse() { return use_; }

protected:
  int doPersist() override;
  int doUpdate() override { return doPersist(); }
  /// The id of the last notification; 0 before the first.
  int doGetCurrentState(LONG& state) override;
  int doSetCurrentState(LONG state) override;
  int doRegisterForReports(const ReportRegistration& client) override;
  int doUnregisterForReports(LONG clientId) override;

private:
  Use use_;
  StateMachine<CpdHid, CpdHidState> states_;
  std::atomic<LONG> currentState_ = 0;
};

}  // namespace kiv
