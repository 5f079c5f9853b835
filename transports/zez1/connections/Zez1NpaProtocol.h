#pragma once
#include "framework/log/Logger.h"
#include "transports/common/protocols/NpaProtocol.h"
#include "transports/zez1/connections/Zez1InternalVisitors.h"

namespace kiv {

/// The protocol of printers, as on any other wire. The shared setting "NpaTimeout" says how long it waits for an
/// answer.
class Zez1NpaProtocol : public NpaProtocol {
public:
  Zez1NpaProtocol() { replyTimeout_.read("Zez1\\Settings\\", "NpaTimeout", kSharedKey); }

  using NpaProtocol::doAccept;
  void doAccept(Visitor& visitor) override {
    TraceScope trace(category::kZez1Transport, [&] {
      return StringBuilder("Zez1NpaProtocol::doAccept(Visitor) ") << visitor.getName();
    });
    visitAs(&Zez1Visitor::doAtZez1NpaProtocol, *this, visitor);
  }

protected:
  void send(Data& packet) override {
    Zez1CommandVisitor command(*this, packet);
    acceptForSideB(command);
  }
  void onAnswered() override {
    Zez1AnsweredVisitor answered(*this);
    acceptForSideB(answered);
  }
};

}  // namespace kiv
