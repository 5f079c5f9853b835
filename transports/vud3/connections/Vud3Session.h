#pragma once
#include "transports/common/VisitAs.h"
#include "transports/common/protocols/Protocol.h"
#include "transports/vud3/connections/Vud3Visitor.h"

namespace kiv {

/// The top of a connection. By itself it refuses everything but visitors.
class Vud3Session : public Protocol {
public:
  using Protocol::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Vud3Visitor::doAtVud3Session, *this, visitor); }
  int doOpen() override { return ERROR_INVALID_FUNCTION; }
  int doClose() override { return ERROR_INVALID_FUNCTION; }
};

}  // namespace kiv
