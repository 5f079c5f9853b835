#include "transports/vud3/connections/Vud3HidSession.h"

#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/vud3/connections/Vud3ConnectionManager.h"
#include "transports/vud3/connections/Vud3HidReportListener.h"

namespace kiv {

void Vud3HidSession::doAccept(Data& report) {
  log(category::kVud3Transport, kLogDetail,
      [&] { return StringBuilder("Vud3HidSession::doAccept() report=") << report; });
  passUp(report);
}

void Vud3HidSession::doAccept(Visitor& visitor) {
  TraceScope trace(category::kVud3Transport, [name = visitor.getName()] {
    return StringBuilder("Vud3HidSession::doAccept(Visitor) name=") << name;
  });
  visitAs(&Vud3Visitor::doAtVud3HidSession, *this, visitor);
}

int Vud3HidSession::doOpen() {
  constexpr DWORD kRefusalPause = 4000;
  TraceScope trace(category::kVud3Transport, "Vud3HidSession::doOpen()");
  int code = Vud3HidReportListener::getInstance().registerHost(transportString_);
  if (code == ERROR_INSUFFICIENT_BUFFER) Sleep(kRefusalPause);
  std::string scanner = transportString_;
  setStringProperty(scanner, property::kDevice, "CpdScanner");
  if (Vud3ConnectionManager::getInstance().hasConnection(scanner, connection::kBidi)) {
    CriticalSectionLock turn(turn_);
    code = getSide(1)->open();
    hasOpened_ = code == ERROR_SUCCESS;
  }
  if (code != ERROR_SUCCESS) setSide(0, nullptr);
  return trace.result(code);
}

int Vud3HidSession::doClose() {
  TraceScope trace(category::kVud3Transport, "Vud3HidSession::doClose()");
  setSide(0, nullptr);
  CriticalSectionLock turn(turn_);
  return trace.result(std::exchange(hasOpened_, false) ? getSide(1)->release() : ERROR_SUCCESS);
}

void Vud3HidSession::open(Visitor& visitor) {
  TraceScope trace(category::kVud3Transport, "Vud3HidSession::open(Visitor&)");
  CriticalSectionLock turn(turn_);
  visitor.setResult(trace.result(getSide(1)->open()));
}

void Vud3HidSession::close(Visitor& visitor) {
  TraceScope trace(category::kVud3Transport, "Vud3HidSession::close(Visitor&)");
  CriticalSectionLock turn(turn_);
  visitor.setResult(trace.result(getSide(1)->release()));
}

int Vud3HidSession::registerHost() {
  TraceScope trace(category::kVud3Transport, "Vud3HidSession::registerHost()");
  return trace.result(Vud3HidReportListener::getInstance().registerHost(transportString_));
}

}  // namespace kiv
