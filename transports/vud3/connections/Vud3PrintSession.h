#pragma once
#include "transports/common/ReaderOwner.h"
#include "transports/common/RecoverableLink.h"
#include "transports/vud3/connections/Vud3Session.h"

namespace kiv {

/// The top of the connection to a printer. The printer above never learns of a loss: the session connects again, one
/// attempt a second at most, and then tells it that the device was switched on. Meanwhile it looks whether the device
/// has another address by now.
class Vud3PrintSession : public Vud3Session, public ReaderOwner {
public:
  explicit Vud3PrintSession(const std::string& transportString);
  ~Vud3PrintSession() override { stopReading(); }

  void doAccept(Data& data) override { passUp(data); }
  void doAccept(Visitor& visitor) override { visitAs(&Vud3Visitor::doAtVud3PrintSession, *this, visitor); }
  void doWrite(Data& data) override { passDown(data); }
  int doOpen() override { return link_.open(); }
  /// Ends a recovery, whatever that is waiting for. Gives the printer three seconds to take what is on its way.
  int doClose() override;
  void stopReading() override { link_.stopRecovery(); }

  int onConnectionLost();

private:
  void doRecoverSession(ReaderRun& run);
  bool isSilent(ReaderRun& run);
  void letArrive(ReaderRun& run);

  std::string transportString_;  // with the address where it was last seen; the recovery's own
  RecoverableLink link_;
};

}  // namespace kiv
