#pragma once
#include "transports/common/ReaderOwner.h"
#include "transports/common/RecoverableLink.h"
#include "transports/common/protocols/Protocol.h"
#include "transports/zez1/connections/Zez1Visitor.h"

namespace kiv {

/// The top of the connection to a printer. The device above never learns of a loss: the session connects again, at
/// another address if the printer has moved, and then tells it that the printer was switched on.
class Zez1Session : public Protocol, public ReaderOwner {
public:
  explicit Zez1Session(const std::string& transportString);
  ~Zez1Session() override { stopReading(); }

  void doAccept(Data& data) override { passUp(data); }
  void doAccept(Visitor& visitor) override { visitAs(&Zez1Visitor::doAtZez1Session, *this, visitor); }
  void doWrite(Data& data) override;
  int doOpen() override;
  /// Ends a recovery, whatever that is waiting for.
  int doClose() override;
  void stopReading() override { link_.stopRecovery(); }

  /// The printer is lost. Returns at once; a closed session does nothing about it.
  void startSessionRecovery() { link_.startRecovery(); }

private:
  void doSessionRecovery(ReaderRun& run);

  std::string transportString_;  // with the address where it was last seen; the recovery's own
  RecoverableLink link_;
};

}  // namespace kiv
