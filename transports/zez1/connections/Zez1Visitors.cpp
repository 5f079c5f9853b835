#include "transports/zez1/connections/Zez1Visitors.h"

#include "framework/log/Logger.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/properties/Properties.h"
#include "transports/common/SendCopy.h"
#include "transports/zez1/connections/Zez1NpaProtocol.h"
#include "transports/zez1/connections/Zez1Protocol.h"
#include "transports/zez1/search/Zez1Configurer.h"

namespace kiv {

void Zez1CacheVisitor::doAtZez1Protocol(Connectable& component, Connectable*) {
  setResult(static_cast<Zez1Protocol&>(component).getCache());
}

void Zez1NpaVisitor::doAtZez1NpaProtocol(Connectable& component, Connectable*) {
  TraceScope trace(category::kZez1Transport, "Zez1NpaVisitor::doAtZez1NpaProtocol()");
  sendCopy(getData(), [&](Data& packet) {
    static_cast<Zez1NpaProtocol&>(component).doWriteNpa(packet);
    setResult(trace.result(packet.getStatus()));
  });
}

void Zez1SetIpAddressVisitor::doAtZez1Session(Connectable&, Connectable*) {
  log(category::kZez1Transport, kLogDetail,
      "Zez1SetIpAddressVisitor::doAtZez1Session() error=QEN_ERROR_INVALID_FUNCTION");
  setResult(ERROR_INVALID_FUNCTION);
}

void Zez1SetIpAddressVisitor::atZez1ConfigurationSession(Connectable&, Connectable*) {
  TraceScope trace(category::kZez1Transport, "Zez1SetIpAddressVisitor::atZez1ConfigurationSession()");
  std::string properties(getData() ? textOf(*getData()) : "");
  DWORD address;
  const bool hasAddress = getLongProperty(properties, property::kIpAddress, address) == ERROR_SUCCESS;
  setResult(trace.result(hasAddress ? Zez1Configurer().setIpAddressDevice(properties, address)
                                    : ERROR_INVALID_PARAMETER));
}

}  // namespace kiv
