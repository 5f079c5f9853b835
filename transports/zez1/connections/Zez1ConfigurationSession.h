#pragma once
#include "transports/common/protocols/Protocol.h"
#include "transports/zez1/connections/Zez1Visitor.h"

namespace kiv {

/// A connection that only leads to the Zez1Configurer.
class Zez1ConfigurationSession : public Protocol {
public:
  using Protocol::doAccept;
  void doAccept(Visitor& visitor) override {
    visitAs(&Zez1Visitor::atZez1ConfigurationSession, *this, visitor);
  }
  int doOpen() override { return refuse("Zez1ConfigurationSession::doOpen() return QEN_ERROR_BUSY"); }
  int doClose() override { return refuse("Zez1ConfigurationSession::doClose() return QEN_ERROR_BUSY"); }

private:
  static int refuse(const char* text);
};

}  // namespace kiv
