#pragma once
#include "core/standin/StandInTransport.h"
#include "core/standin/plugin/Inbox.h"

namespace kiv {

/// The one connection of a device. When the last reference is given back it only looks destroyed: so whoever
/// still uses it is told, and does no harm.
class StandInConnection : public Connectable, public std::enable_shared_from_this<StandInConnection> {
public:
  StandInConnection(StandInPlayer& player, DWORD handle, Connectable& owner);

  DWORD getHandle() const { return handle_; }
  void destroy();
  /// After it was destroyed: complains when somebody has counted himself in or out.
  void inspect();

  /// False while it is closed.
  bool deliver(Inbox::Delivery delivery);
  void settle();
  void setPatience(DWORD milliseconds) { patience_ = milliseconds; }

  void doAccept(Data& data) override;
  void doAccept(Visitor& visitor) override;
  void doWrite(Data& data) override;
  int doOpen() override;
  int doClose() override;

private:
  StandInCall call(const char* what, Data* data = nullptr);
  void complain(const std::string& misuse);
  std::shared_ptr<Inbox> getInbox();

  StandInPlayer& player_;
  const DWORD handle_;
  std::atomic<DWORD> patience_ = INFINITE;
  std::atomic<bool> isGone_ = false;
  std::atomic<int> exchanges_ = 0;
  CriticalSection lock_;
  std::shared_ptr<Inbox> inbox_ GUARDED_BY(lock_);  // while the connection is open
};

}  // namespace kiv
