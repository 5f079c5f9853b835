#pragma once
// The protocols of printers and scanners, as on any other wire. The shared setting "NpaTimeout" says how long they wait
// for an answer.

#include "transports/common/VisitAs.h"
#include "transports/common/protocols/EscDataProtocol.h"
#include "transports/common/protocols/EscProtocol.h"
#include "transports/common/protocols/NpaProtocol.h"
#include "transports/vud3/connections/Vud3InternalVisitors.h"

namespace kiv {

/// One of them, with the operation that it has in the visitors of this transport.
template <class Base, void (Vud3Visitor::*at)(Connectable& component, Connectable* from)>
class Vud3Exchanging : public Base {
public:
  Vud3Exchanging() { Base::replyTimeout_.read("Vud3\\Settings\\", "NpaTimeout", kSharedKey); }

  using Base::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(at, *this, visitor); }
};

class Vud3NpaProtocol : public Vud3Exchanging<NpaProtocol, &Vud3Visitor::doAtVud3NpaProtocol> {
protected:
  void send(Data& packet) override {
    Vud3CommandVisitor command(*this, packet);
    acceptForSideB(command);
  }
};
using Vud3EscProtocol = Vud3Exchanging<EscProtocol, &Vud3Visitor::doAtVud3EscProtocol>;
using Vud3EscDataProtocol = EscDataProtocol;

}  // namespace kiv
