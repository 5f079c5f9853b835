#include "transports/vud3/connections/Vud3Visitors.h"

#include "framework/log/Logger.h"
#include "protocols/bytes/ByteReader.h"
#include "transports/common/SendCopy.h"
#include "transports/vud3/connections/Vud3ConfigurationSession.h"
#include "transports/vud3/connections/Vud3HidSession.h"
#include "transports/vud3/connections/Vud3Protocol.h"
#include "transports/vud3/connections/Vud3Protocols.h"

namespace kiv {
namespace {

/// What an exchange has made of the visitor's data, if it has any.
int getStatus(const Visitor& visitor) {
  const Data* data = visitor.getData();
  return data ? data->getStatus() : ERROR_SUCCESS;
}

}  // namespace

void Vud3CacheVisitor::doAtVud3Protocol(Connectable& component, Connectable*) {
  TraceScope trace(category::kVud3Transport, "Vud3CacheVisitor::doAtVud3Protocol()");
  setResult(trace.result(static_cast<Vud3Protocol&>(component).getCache()));
}

void Vud3NpaDataVisitor::doAtVud3NpaProtocol(Connectable& component, Connectable*) {
  sendCopy(getData(), [&](Data& packet) { static_cast<Vud3NpaProtocol&>(component).doWriteNpa(packet); });
  setResult(getStatus(*this));
}

void Vud3EscCommandVisitor::doAtVud3EscProtocol(Connectable& component, Connectable*) {
  sendCopy(getData(), [&](Data& command) { static_cast<Vud3EscProtocol&>(component).doWriteEsc(command); });
  setResult(getStatus(*this));
}

void Vud3OpenHidVisitor::doAtVud3HidSession(Connectable& component, Connectable*) {
  setResult(static_cast<Vud3HidSession&>(component).registerHost());
}

void Vud3SetIpAddressVisitor::atVud3ConfigurationSession(Connectable& component, Connectable*) {
  TraceScope trace(category::kVud3Transport, "Vud3SetIpAddressVisitor::atVud3ConfigurationSession()");
  const std::string properties(getData() ? textOf(*getData()) : "");
  setResult(trace.result(static_cast<Vud3ConfigurationSession&>(component).setDeviceAddress(properties)));
}

}  // namespace kiv
