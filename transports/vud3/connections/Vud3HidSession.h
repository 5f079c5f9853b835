#pragma once
#include "framework/base/CriticalSection.h"
#include "transports/vud3/connections/Vud3Session.h"

namespace kiv {

/// The top of the connection to a button panel. An open registers this computer with the device, whose reports come in
/// datagrams then; the channel below is only for a device whose scanner is in use.
class Vud3HidSession : public Vud3Session {
public:
  explicit Vud3HidSession(const std::string& transportString) : transportString_(transportString) {}

  void doAccept(Data& report) override;
  void doAccept(Visitor& visitor) override;
  /// Answers what the registration does, unless there is the channel to be opened.
  int doOpen() override;
  /// The panel's device goes after this, also when its scanner still uses the connection.
  int doClose() override;

  /// For the scan session: opens and closes the channel; the result is the visitor's.
  void open(Visitor& visitor);
  void close(Visitor& visitor);
  int registerHost();

private:
  const std::string transportString_;
  CriticalSection turn_;  // held while the channel is opened or closed: panel and scanner come independently
  bool hasOpened_ = false;  // the panel itself; guarded by turn_
};

}  // namespace kiv
