#include "monitor/Discovery.h"

#include <algorithm>
#include <cstring>
#include <optional>

#include "framework/base/Lowercase.h"
#include "framework/base/OsVersion.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "monitor/FamilyTexts.h"
#include "monitor/Monitor.h"
#include "monitor/Ports.h"
#include "monitor/XcvCommands.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

constexpr char kIpTransport[] = "IPv4";

/// What the user interface has chosen last, from one command to the next.
struct Selection {
  DWORD device = 0;
  std::map<DWORD, std::string> adapters;  // of the last print server, with their port types
};
Guarded<Selection> selection;

int logged(const char* operation, int code) {
  if (code == ERROR_MOD_NOT_FOUND)
    log(category::kPrintMonitor, kLogDetail, [&] { return StringBuilder(operation) << "() error=" << code; });
  return code;
}

/// A text that the device has. Answers a code, and then the text is empty.
int readText(KivClient& client, DWORD device, const char* property, std::string& value) {
  char text[260] = "";
  LONG length = 0;
  int code = client.getStringPrinter(device, property, text, LONG{sizeof text}, &length);
  value.assign(text, code == ERROR_SUCCESS ? strnlen(text, sizeof text) : 0);
  return code;
}

/// The network transports name ports after the printer's model, with "_" for blanks.
bool isOurModel(std::string portName) {
  std::ranges::replace(portName, '_', ' ');
  return !monitor().isInkjet() || portName.find(Localize::getInstance().getModelName()) != portName.npos;
}

/// `nameLine` is for the log, when the name is read from the device.
void recordPortOf(KivClient& client, DWORD device, bool isListed, const std::string& name,
                  const char* nameLine = nullptr) {
  Ports::Port port = Ports::getInstance().record(device);
  if (isListed) port->isListed = true;
  if (!name.empty()) {
    port->name.set(name);
    return;
  }
  std::string text;
  if (readText(client, device, property::kPortname, text) == ERROR_SUCCESS) {
    logDetail(nameLine, text, device);
    port->name.set(text);
  }
  if (readText(client, device, property::kAddress, text) == ERROR_SUCCESS) port->address.set(text);
  if (!isOurModel(port->name.get())) Ports::getInstance().remove(device);
}

int onSystemDevice(LONG, DWORD device) {
  log(category::kPrintMonitor, kLogDetail,
      [&] { return StringBuilder("EnumerationCallback() handle=") << device; });
  return monitor().withoutHost(
      [&](KivClient& client) { return guard([&] { recordPortOf(client, device, true, ""); }); });
}

/// The same through the host, which knows the network.
int onHostDevice(LONG, DWORD device) {
  log(category::kPrintMonitor, kLogDetail,
      [&] { return StringBuilder("enumCallback called with handle=") << device; });
  return monitor().throughHost([&](KivClient& client) {
    return guard(
        [&] { recordPortOf(client, device, true, "", "enumCallback retrieved portName:% for handle %"); });
  });
}

int listNetworkDevices(const std::string& filter) {
  return monitor().throughHost(
      [&](KivClient& client) { return client.enumPrinters(kIpTransport, filter.c_str(), &onHostDevice); });
}

std::vector<std::pair<DWORD, Ports::Port>> findPortsAt(const std::string& address) {
  std::vector<std::pair<DWORD, Ports::Port>> found;
  for (const auto& [handle, port] : Ports::getInstance().getAll())
    if (toLower(port->address.get()) == toLower(address)) found.emplace_back(handle, port);
  return found;
}

void dropUnnamedPorts() {
  for (const auto& [handle, port] : Ports::getInstance().getAll())
    if (port->name.get().empty()) Ports::getInstance().remove(handle);
}

std::string getText(const std::string& properties, const char* property) {
  std::string text;
  getStringProperty(properties, property, text);
  return text;
}

/// What a search for the address is told; the address alone comes out. Empty without an address, which is also what
/// becomes of one that would be read as markup.
std::string makeSearch(const std::string& properties, std::string& address) {
  std::string search, silent = getText(properties, property::kSilentInstall);
  std::string portType = getText(properties, property::kPortType);
  address = silent.empty() ? getText(properties, property::kAddress) : silent.substr(0, silent.find(':'));
  std::string unverified = !silent.empty() ? silent : portType.empty() ? "" : address + ":" + portType;
  if (address.empty() || (address + unverified).find('<') != std::string::npos) return "";
  setLongProperty(search, property::kResolveAddresses, 0);
  if (unverified.empty()) {
    setStringProperty(search, property::kAddress, address);
    setStringProperty(search, property::kDiscoveryMethod, "9200UnicastDiscoverer");
  } else {
    setStringProperty(search, property::kUnverifiedAddress, unverified);
    setStringProperty(search, property::kDiscoveryMethod, "unverifiedDiscoverer");
  }
  return search;
}

/// A search on the network takes seconds, and a printer may stay away for days.
bool searchNowAndThen() {
  constexpr DWORD kPause = 120'000;
  static Guarded<std::optional<DWORD>> last;
  const DWORD now = GetTickCount();
  const bool isDue = last.change([&](std::optional<DWORD>& tick) {
    if (tick && now - *tick < kPause) return false;
    tick = now;
    return true;
  });
  return isDue && searchThroughHost() == ERROR_SUCCESS;
}

}  // namespace

int discoverDevices(const char* transport) {
  return logged("Discovery",
                monitor().withoutHost([&](KivClient& client) { return client.discovery(transport, ""); }));
}

int listDevices(const char* transports) {
  return logged("EnumeratePrinters", monitor().withoutHost([&](KivClient& client) {
    return client.enumPrinters(transports, "", &onSystemDevice);
  }));
}

int searchThroughHost() {
  return monitor().throughHost([](KivClient& client) { return client.discovery("ALL_TRANSPORT", ""); });
}

int listThroughHost(const char* transports) {
  return monitor().throughHost(
      [&](KivClient& client) { return client.enumPrinters(transports, "", &onHostDevice); });
}

int findThroughHost(const std::string& portName, DWORD& device) {
  return monitor().throughHost(
      [&](KivClient& client) { return client.enumSpecificPrinter(portName.c_str(), &device); });
}

int findDevice(const std::string& portName, DWORD& device) {
  return logged("EnumerateSpecificPrinter", monitor().withoutHost([&](KivClient& client) {
    return client.enumSpecificPrinter(portName.c_str(), &device);
  }));
}

bool mayBeBack(const std::string& portName, DWORD device) {
  std::string transport;
  auto hasRecord = [&] {
    return monitor().withoutHost([&](KivClient& client) {
      return readText(client, device, property::kTransport, transport);
    }) == ERROR_SUCCESS;
  };
  if (hasRecord()) return transport == "USB1";
  DWORD found;
  findThroughHost(portName, found);  // looks on USB
  return hasRecord() || (searchNowAndThen() && hasRecord());
}

void recordPort(DWORD device, bool isListed, const std::string& name) {
  monitor().withoutHost([&](KivClient& client) {
    recordPortOf(client, device, isListed, name);
    return ERROR_SUCCESS;
  });
}

int addPortByAddress(const std::string& properties) {
  std::string address, search = makeSearch(properties, address), filter;
  if (search.empty()) return ERROR_INVALID_PARAMETER;
  setStringProperty(filter, property::kAddress, address);
  dropUnnamedPorts();
  int code = listNetworkDevices(filter);
  auto found = findPortsAt(address);
  bool isNew = found.empty();
  if (isNew) {
    code = monitor().throughHost(
        [&](KivClient& client) { return client.discovery(kIpTransport, search.c_str()); });
    if (code != ERROR_SUCCESS) return code;
    code = listNetworkDevices(filter);
    found = findPortsAt(address);
    if (found.empty()) return ERROR_INCORRECT_ADDRESS;
  }
  if (found.size() > 1) return ERROR_NOT_FOUND;
  const auto& [device, port] = found.front();
  if (!isNew && !port->name.get().empty()) return ERROR_ALREADY_EXISTS;
  selection.change([device = device](Selection& selected) { selected.device = device; });
  if (!isNew || OsVersion::getInstance().isWin9x()) return code;
  return monitor().throughHost([device = device](KivClient& client) {
    return client.setLongPrinter(device, static_cast<const char*>(property::kTrueEndOfJob), LONG{1});
  });
}

int addNamedPort(const std::string& properties, const std::string& name) {
  int code = validatePortName(name);
  return code == ERROR_SUCCESS ? addPortByAddress(properties) : code;
}

DWORD getSelectedDevice() {
  return selection.get().device;
}

int checkSelectedDevice() {
  std::string name;
  int code = monitor().throughHost(
      [&](KivClient& client) { return readText(client, getSelectedDevice(), property::kPortname, name); });
  bool isTooLong = code == ERROR_INSUFFICIENT_BUFFER;
  if (isTooLong || !name.empty()) return ERROR_ALREADY_EXISTS;
  return code == ERROR_NOT_FOUND ? ERROR_SUCCESS : code;
}

int countAdapters(const std::string& properties, BYTE (&counts)[3]) {
  static constexpr const char* kKinds[] = {"Lpt", "Com", "Usb"};
  std::string address = getText(properties, property::kAddress);
  selection.change([](Selection& selected) { selected.adapters.clear(); });
  int code = listNetworkDevices(properties);
  if (code != ERROR_SUCCESS) return code;
  for (const auto& [device, port] : findPortsAt(address)) {
    std::string type;
    code = monitor().throughHost([&, device = device](KivClient& client) {
      return readText(client, device, property::kPortType, type);
    });
    for (size_t kind = 0; kind < 3; ++kind)
      if (type.find(kKinds[kind]) != type.npos) {
        ++counts[kind];
        break;
      }
    selection.change([&, device = device](Selection& selected) { selected.adapters[device] = type; });
  }
  return code;
}

int selectAdapter(const std::string& portType) {
  return selection.change([&](Selection& selected) -> int {
    for (const auto& [device, type] : selected.adapters) {
      if (type != portType) continue;
      selected.device = device;
      return ERROR_SUCCESS;
    }
    return ERROR_INVALID_HANDLE;
  });
}

}  // namespace kiv
