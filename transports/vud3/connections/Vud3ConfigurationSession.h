#pragma once
#include "transports/vud3/connections/Vud3Session.h"

namespace kiv {

/// A connection that only leads to the Vud3Configurer.
class Vud3ConfigurationSession : public Vud3Session {
public:
  using Vud3Session::doAccept;
  void doAccept(Data&) override {}
  void doAccept(Visitor& visitor) override {
    visitAs(&Vud3Visitor::atVud3ConfigurationSession, *this, visitor);
  }
  int doOpen() override { return ERROR_BUSY; }
  int doClose() override { return ERROR_BUSY; }

  /// See Vud3Configurer::setIpAddress.
  int setDeviceAddress(const std::string& properties);
};

}  // namespace kiv
