#include "transports/zez1/connections/Zez1ConnectionFactories.h"

#include <algorithm>

#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/zez1/connections/Zez1ConfigurationSession.h"
#include "transports/zez1/connections/Zez1NpaProtocol.h"
#include "transports/zez1/connections/Zez1Protocol.h"
#include "transports/zez1/connections/Zez1Session.h"
#include "transports/zez1/connections/Zez1UdpAdapter.h"
#include "transports/zez1/search/Zez1DeviceText.h"
#include "transports/zez1/search/Zez1DiscoveryUdpAdapter.h"

namespace kiv {
namespace {

struct Made {
  std::shared_ptr<ConnectionStack> stack;
  DatagramAdapter* wire;  // begins to read when the stack has its owner; null without one
};

template <class Adapter, class Place, class... Above>
Made makeStack(const Place& place, const Data& macAddress, std::unique_ptr<Above>... above) {
  auto adapter = std::make_unique<Adapter>(place);
  DatagramAdapter* wire = adapter.get();
  return {ConnectionStack::make(std::move(above)..., std::make_unique<Zez1Protocol>(macAddress),
                                std::move(adapter)),
          wire};
}

Made makePrinter(const UdpEndpoint& printer, const std::string& text) {
  return makeStack<Zez1UdpAdapter>(SocketAddress(printer.address, printer.port), getZez1MacAddress(text),
                                   std::make_unique<Zez1Session>(text), std::make_unique<Zez1NpaProtocol>());
}

Made makeCache(const UdpEndpoint& printer, const std::string& text) {
  return makeStack<Zez1UdpAdapter>(SocketAddress(printer.address, printer.port), getZez1MacAddress(text));
}

Made makeDiscovery(const UdpEndpoint& network, const std::string&) {
  return makeStack<Zez1DiscoveryUdpAdapter>(network, Data());
}

Made makeConfiguration(const UdpEndpoint&, const std::string&) {
  return {ConnectionStack::make(std::make_unique<Zez1ConfigurationSession>()), nullptr};
}

const struct Kind {
  std::string name;
  const char* make;  // in the log
  const char* unmake;
  std::vector<const char*> required;
  Made (*makeStack)(const UdpEndpoint& place, const std::string& text);
} kKinds[] = {
    {connection::kBidi,
     "Zez1BidiConnectionFactory::doMake() ",
     "Zez1BidiConnectionFactory::doUnMake() ",
     {property::kIpAddress, property::kIpPort},
     makePrinter},
    {connection::kPrint,
     "Zez1PrintConnectionFactory::doMake() ",
     "Zez1PrintConnectionFactory::doUnMake() ",
     {property::kIpAddress, property::kIpPort},
     makePrinter},
    {connection::kCache,
     "Zez1CacheConnectionFactor::doMake() ",
     "Zez1CacheConnectionFactory::doUnMake() ",
     {property::kIpAddress, property::kIpPort},
     makeCache},
    {connection::kDiscovery,
     "Zez1DiscoveryConnectionFactory::doMake()",
     "Zez1DiscoveryConnectionFactory::doUnMake() ",
     {property::kIpAddress, property::kIpPort, property::kIpMask},
     makeDiscovery},
    {connection::kConfiguration,
     "Zez1ConfigurationConnectionFactory::doMake() ",
     "Zez1ConfigurationConnectionFactory::doUnMake() ",
     {},
     makeConfiguration},
};

/// Null when there is none.
const Kind* findKind(const std::string& name) {
  const Kind* kind = std::ranges::find(kKinds, name, &Kind::name);
  return kind == std::end(kKinds) ? nullptr : kind;
}

/// A printer that still has to look for an address cannot be connected.
bool isComplete(const Kind& kind, const std::string& transportString) {
  return std::ranges::all_of(kind.required, [&](const char* descriptor) {
    DWORD value;
    return getLongProperty(transportString, descriptor, value) == ERROR_SUCCESS &&
           (descriptor != property::kIpAddress || !isZez1DhcpAddress(value));
  });
}

}  // namespace

Connectable* Zez1ConnectionFactories::doMake(Connectable* owner, const std::string& connectionName,
                                             const std::string& transportString) {
  const Kind* kind = findKind(connectionName);
  if (!kind) return nullptr;
  TraceScope trace(category::kZez1Transport, kind->make);
  if (!isComplete(*kind, transportString)) {
    trace.setResult("bad transport string");
    return nullptr;
  }
  Connectable* connection = nullptr;
  guard([&] {
    const Made made = kind->makeStack(
        {getNumber(transportString, property::kIpAddress), getNumber(transportString, property::kIpMask),
         static_cast<WORD>(getNumber(transportString, property::kIpPort))},
        transportString);
    made.stack->top().setName(connectionName);
    made.stack->top().setSide(0, owner);
    if (made.wire) made.wire->startReading();
    connection = keep(made.stack);
    trace.setResult(connectionName);
  });
  return connection;
}

void Zez1ConnectionFactories::doUnmake(Connectable* connection) {
  const Kind* kind = findKind(connection->name());
  TraceScope trace(category::kZez1Transport,
                   [&] { return StringBuilder(kind ? kind->unmake : "") << connection->name(); });
  StackFactory::doUnmake(connection);
}

}  // namespace kiv
