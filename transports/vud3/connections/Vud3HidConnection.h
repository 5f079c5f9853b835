#pragma once
#include "transports/common/VisitAs.h"
#include "transports/common/protocols/Protocol.h"
#include "transports/vud3/connections/Vud3Visitor.h"

namespace kiv {

/// Where the reports of a panel come together: those of its own channel, and those that the Vud3HidReportListener gets.
/// It is registered there as long as it lives. Nothing is written through it.
class Vud3HidConnection : public ForwardingProtocol {
public:
  explicit Vud3HidConnection(const std::string& transportString);
  ~Vud3HidConnection() override;

  void doAccept(Data& report) override { passUp(report); }
  void doAccept(Visitor& visitor) override { visitAs(&Vud3Visitor::doAtVud3HidConnection, *this, visitor); }
  void doWrite(Data& data) override { Connectable::doWrite(data); }

private:
  const std::string transportString_;
};

}  // namespace kiv
