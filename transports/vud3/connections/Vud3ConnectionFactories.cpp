#include "transports/vud3/connections/Vud3ConnectionFactories.h"

#include <algorithm>

#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "protocols/properties/TagMap.h"
#include "transports/ip/IpAddress.h"
#include "transports/ip/NetworkDiscoverer.h"
#include "transports/vud3/connections/Vud3ConfigurationSession.h"
#include "transports/vud3/connections/Vud3HidConnection.h"
#include "transports/vud3/connections/Vud3HidSession.h"
#include "transports/vud3/connections/Vud3PrintSession.h"
#include "transports/vud3/connections/Vud3Protocol.h"
#include "transports/vud3/connections/Vud3Protocols.h"
#include "transports/vud3/connections/Vud3ScanSession.h"
#include "transports/vud3/connections/Vud3TcpAdapter.h"
#include "transports/vud3/connections/Vud3UdpAdapter.h"
#include "transports/vud3/connections/Vud3UdpListener.h"
#include "transports/vud3/search/Vud3DiscoveryUdpAdapter.h"

namespace kiv {
namespace {

struct Made {
  std::shared_ptr<ConnectionStack> stack;
  DatagramAdapter* wire = nullptr;  // begins to read when the stack has its owner
};

}  // namespace

struct Vud3ConnectionKind {
  enum Key { kByDevice, kByName };
  enum Failure { kIsRaised, kIsLogged };

  const char* name;     // the kind of device and the name of the connection
  const char* factory;  // in the log
  const char* device;   // null: any
  std::vector<const char*> connections;
  const char* key;
  Made (*make)(const std::string& text, const SocketAddress& device);
  const char* unmaking = nullptr;  // in the log, between the factory and the name
  Failure failure = kIsRaised;
  std::vector<const char*> required = {property::kIpAddress, property::kIpPort};
  Key keyRule = kByDevice;
};

namespace {

std::unique_ptr<Vud3Protocol> makeStream(const std::string& text) {
  return std::make_unique<Vud3Protocol>(text, Vud3Protocol::kStream);
}

/// Devices are known by their hardware address. Print servers, which other transports find, are known by their place:
/// whoever is there is meant, and this is empty.
std::string getHardwareAddress(const std::string& text) {
  std::string address, hardwareAddress;
  getStringProperty(text, property::kAddress, address);
  TagMap(text).getValue("MacAddress", hardwareAddress);
  return address == hardwareAddress ? address : "";
}

std::unique_ptr<Vud3TcpAdapter> makeWire(const std::string& text, const SocketAddress& device) {
  return std::make_unique<Vud3TcpAdapter>(device, getHardwareAddress(text));
}

Made makePrinter(const std::string& text, const SocketAddress& device) {
  return {ConnectionStack::make(std::make_unique<Vud3PrintSession>(text), std::make_unique<Vud3NpaProtocol>(),
                                makeStream(text), makeWire(text, device))};
}

Made makeScanner(const std::string& text, const SocketAddress& device) {
  return {ConnectionStack::make(std::make_unique<Vud3ScanSession>(text), std::make_unique<Vud3EscProtocol>(),
                                std::make_unique<Vud3EscDataProtocol>(), makeStream(text),
                                makeWire(text, device))};
}

Made makeHid(const std::string& text, const SocketAddress& device) {
  return {ConnectionStack::make(std::make_unique<Vud3HidSession>(text), std::make_unique<Vud3NpaProtocol>(),
                                std::make_unique<Vud3HidConnection>(text),
                                std::make_unique<Vud3EscProtocol>(), makeStream(text),
                                makeWire(text, device))};
}

template <class Adapter, class... Place>
Made makeDatagrams(const std::string& text, const Place&... place) {
  auto adapter = std::make_unique<Adapter>(place...);
  DatagramAdapter* wire = adapter.get();
  return {ConnectionStack::make(std::make_unique<Vud3Protocol>(text, Vud3Protocol::kDatagrams),
                                std::move(adapter)),
          wire};
}

Made makeCache(const std::string& text, const SocketAddress& device) {
  return makeDatagrams<Vud3UdpAdapter>(text, device, getHardwareAddress(text));
}

Made makeDiscovery(const std::string& text, const SocketAddress&) {
  return makeDatagrams<Vud3DiscoveryUdpAdapter>(text, text);
}

Made makeListener(const std::string& text, const SocketAddress&) {
  return makeDatagrams<Vud3UdpListener>(text, text);
}

Made makeConfiguration(const std::string&, const SocketAddress&) {
  return {ConnectionStack::make(std::make_unique<Vud3ConfigurationSession>())};
}

/// In the order in which they are asked whether a connection is theirs.
const std::vector<Vud3ConnectionKind>& kinds() {
  using Kind = Vud3ConnectionKind;
  static const std::vector<Kind> kinds = {
      {"CpdHidalert",
       "Vud3CpdHidBidiConnectionFactory",
       "CpdHid",
       {"alert", "report"},
       "CpdHidAlert_",
       makeHid,
       "::doUnmake() name=",
       Kind::kIsLogged},
      {"CpdPrinterbidi",
       "Vud3CpdPrintBidiConnectionFactory",
       "CpdPrinter",
       {"bidi", "print"},
       "CpdPrintBidi_",
       makePrinter,
       "::doUnMake() "},
      {"CpdPrintercache",
       "Vud3CacheConnectionFactory",
       nullptr,
       {"cache"},
       "cache_",
       makeCache,
       "::doUnMake() "},
      {"CpdPrinterconfiguration",
       "Vud3ConfigurationConnectionFactory",
       nullptr,
       {"configuration"},
       "configuration_",
       makeConfiguration,
       nullptr,
       Kind::kIsRaised,
       {}},
      {"CpdScannerbidi",
       "Vud3CpdScanBidiConnectionFactory",
       "CpdScanner",
       {"bidi"},
       "CpdScanBidi_",
       makeScanner,
       "::doUnmake() name=",
       Kind::kIsLogged},
      {"HidReportListener",
       "Vud3HidReportListenerFactory",
       nullptr,
       {"HidReportListener"},
       "HidReportListener",
       makeListener,
       nullptr,
       Kind::kIsLogged,
       {},
       Kind::kByName},
      {"discovery",
       "Vud3DiscoveryConnectionFactory",
       nullptr,
       {"discovery"},
       "",
       makeDiscovery,
       "::doUnMake() ",
       Kind::kIsRaised,
       {property::kIpAddress, property::kIpPort, property::kIpMask}},
  };
  return kinds;
}

std::string getDevice(const std::string& transportString) {
  std::string device;
  getStringProperty(transportString, property::kDevice, device);
  return device;
}

/// Null when there is none.
const Vud3ConnectionKind* findKind(const std::string& connectionName, const std::string& transportString) {
  const std::string device = getDevice(transportString);
  for (const Vud3ConnectionKind& kind : kinds())
    if (std::ranges::find(kind.connections, connectionName) != kind.connections.end() &&
        (!kind.device || kind.device == device))
      return &kind;
  return nullptr;
}

bool isComplete(const Vud3ConnectionKind& kind, const std::string& transportString) {
  DWORD value;
  return std::ranges::all_of(kind.required, [&](const char* descriptor) {
    return descriptor == property::kIpAddress ? getVud3Address(transportString, value)
                                              : getLongProperty(transportString, descriptor, value) == 0;
  });
}

}  // namespace

bool getVud3Address(const std::string& transportString, DWORD& address) {
  return getLongProperty(transportString, property::kIpAddress, address) == ERROR_SUCCESS &&
         address != kDhcpAddress;
}

Connectable* Vud3ConnectionFactories::doMake(Connectable* owner, const std::string& connectionName,
                                             const std::string& transportString) {
  const std::string name = getDevice(transportString) + connectionName;
  auto kind = std::ranges::find(kinds(), name, &Vud3ConnectionKind::name);
  if (kind == kinds().end()) {
    log(category::kVud3Transport, kLogDetail,
        [&] { return StringBuilder("Vud3ConnectionFactories::doMake() cannot find factory ") << name; });
    return nullptr;
  }
  if (!isComplete(*kind, transportString)) {
    log(category::kVud3Transport, kLogDetail,
        [&] { return StringBuilder(kind->factory) << "::doMake() Bad TransportString=" << transportString; });
    return nullptr;
  }
  const SocketAddress device(getNumber(transportString, property::kIpAddress),
                             static_cast<WORD>(getNumber(transportString, property::kIpPort)));
  log(category::kVud3Transport, kLogDetail,
      [&] { return StringBuilder(kind->factory) << "::doMake() address=" << device.toString(); });
  Made made;
  try {
    made = kind->make(transportString, device);
  } catch (const Exception& failure) {
    if (kind->failure == Vud3ConnectionKind::kIsRaised) throw;
    log(category::kVud3Transport, kLogDetail,
        [&] { return StringBuilder(kind->factory) << "::doMake() exception=" << failure.getCode(); });
    return nullptr;
  }
  Connectable& top = made.stack->top();
  for (Connectable* component = &top; component; component = component->getSide(1)) component->setName(name);
  top.setSide(0, owner);
  if (made.wire) made.wire->startReading();
  return keep(std::move(made.stack));
}

void Vud3ConnectionFactories::doUnmake(Connectable* connection) {
  auto kind = std::ranges::find(kinds(), connection->name(), &Vud3ConnectionKind::name);
  if (kind != kinds().end() && kind->unmaking)
    log(category::kVud3Transport, kLogDetail,
        [&] { return StringBuilder(kind->factory) << kind->unmaking << kind->name; });
  StackFactory::doUnmake(connection);
}

std::string Vud3ConnectionFactories::makeConnectionKey(const std::string& connectionName,
                                                       const std::string& transportString) {
  const Vud3ConnectionKind* kind = findKind(connectionName, transportString);
  if (!kind) return "";
  if (kind->keyRule == Vud3ConnectionKind::kByName) return kind->key;
  return kind->key + std::to_string(getNumber(transportString, property::kIpAddress)) + "_" +
         std::to_string(getNumber(transportString, property::kIpPort)) + (*kind->key ? "" : "_UDP");
}

std::string Vud3ConnectionFactories::makeSharedKey(const std::string& connectionName,
                                                   const std::string& transportString) {
  const Vud3ConnectionKind* kind = findKind(connectionName, transportString);
  DWORD handle;
  if (kind && kind->keyRule == Vud3ConnectionKind::kByDevice &&
      getLongProperty(transportString, property::kHandle, handle) == ERROR_SUCCESS)
    return kind->key + std::to_string(handle);
  return makeConnectionKey(connectionName, transportString);
}

}  // namespace kiv
