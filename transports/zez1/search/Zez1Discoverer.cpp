#include "transports/zez1/search/Zez1Discoverer.h"

#include <algorithm>

#include "framework/log/Logger.h"
#include "framework/threads/MutexLock.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/ip/ModelTable.h"
#include "transports/ip/Networks.h"
#include "transports/zez1/connections/Zez1ConnectionManager.h"
#include "transports/zez1/search/Zez1Configurer.h"
#include "transports/zez1/search/Zez1DeviceText.h"

namespace kiv {
namespace {

/// "Vorn_X100_Series_1a2b3c"; empty for a model that no product has brought.
std::string makePortName(const std::string& device, const ModelTable& models) {
  std::string name;
  const DWORD model = getNumber(device, property::kVid) << 16 | getNumber(device, property::kPid);
  if (!models.getModelName(model, name)) return "";
  std::ranges::replace(name, ' ', '_');
  constexpr size_t kMaker = 3;
  Data mac = getZez1MacAddress(device);
  mac.consume(kMaker, false);
  return (StringBuilder(name) << "_" << StringBuilder(mac.data(), mac.size()).str()).str();
}

}  // namespace

Zez1Discoverer::Zez1Discoverer()
    : NetworkDiscoverer("Zez1\\Settings\\"),
      handles_(
          "QN__ZEZ1HANDLES", "ZEZ1\\", 0x4000,
          [](DWORD handle) { return Zez1ConnectionManager::getInstance().hasConnection(handle); },
          [](const Win32Exception& failure) {
            log(category::kZez1Transport, kLogError, [&] {
              return StringBuilder("Exception in Zez1DeviceHandles::get() context=")
                     << failure.getDescription();
            });
          }) {}

int Zez1Discoverer::doDiscover(const std::string&) {
  FoundDevices devices = search();
  configure(devices);
  notifyObservers(devices);
  return ERROR_SUCCESS;
}

int Zez1Discoverer::doDiscoverSpecific(const std::string& properties) {
  const bool hasMac = getZez1MacAddress(properties).size() > 0;
  FoundDevices devices = search();
  devices.keepIf([&](const std::string& device) {
    return hasMac ? isSameZez1Printer(device, properties) : device.find(properties) != device.npos;
  });
  notifyObservers(devices);
  return ERROR_SUCCESS;
}

std::optional<DWORD> Zez1Discoverer::locate(const std::string& properties, ReaderRun& run) {
  constexpr DWORD kPeace = 10'000;
  if (getZez1MacAddress(properties).size() == 0) return std::nullopt;
  const MutexLock turn(pursuit_, 1);
  if (!turn.isLocked()) return std::nullopt;
  if (!sincePursuit_ || sincePursuit_->elapsed() >= kPeace) {
    pursued_ = std::make_shared<Zez1Search>()->run(
        getNetworks(), [&](DWORD milliseconds) { return run.sleep(milliseconds); });
    sincePursuit_.emplace();
  }
  for (const auto& [key, device] : pursued_.configured)
    if (isSameZez1Printer(device, properties)) return getNumber(device, property::kIpAddress);
  return std::nullopt;
}

std::map<DWORD, UdpEndpoint> Zez1Discoverer::getNetworks() {
  constexpr WORD kPort = 38184;
  log(category::kZez1Transport, kLogDetail,
      [&] { return StringBuilder("discoveryParameters=\"") << settings_.readStored() << "\""; });
  const int code = guard([&] {
    std::vector<UdpEndpoint> networks = getRemoteNetworks(settings_.getRemoteSubnets(), kPort);
    if (settings_.searchesLocalSubnet())
      std::ranges::copy(getLocalNetworks(kPort), std::back_inserter(networks));
    networks_.change([&](auto& known) {
      for (const UdpEndpoint& network : networks) known.insert_or_assign(network.address, network);
    });
  });
  if (code != ERROR_SUCCESS) log(category::kZez1Transport, kLogDetail, "exception in getDiscoveryParameters");
  return networks_.get();
}

FoundDevices Zez1Discoverer::search() {
  return searches_.run([this] { return askNetworks(); });
}

FoundDevices Zez1Discoverer::askNetworks() {
  FoundDevices devices = std::make_shared<Zez1Search>()->run(getNetworks(), sleepThrough);
  devices.setHandles(handles_, [](const std::string& device) {
    return makeZez1DeviceKey(getZez1MacAddress(device), getNumber(device, property::kIpPort));
  });
  devices.keepIf([](const std::string& device) { return hasNumbers(device, {property::kHandle}); });
  unconfigured_.set(devices.unconfigured);
  return devices;
}

/// Two at once would give a printer two addresses.
void Zez1Discoverer::configure(FoundDevices& devices) {
  const DeviceMap unconfigured =
      unconfigured_.change([](DeviceMap& latest) { return std::exchange(latest, {}); });
  for (auto [key, device] : unconfigured)
    if (Zez1Configurer().autoConfigure(device) == ERROR_SUCCESS) devices.add(key, device, true);
}

void Zez1Discoverer::notifyObservers(const FoundDevices& devices) {
  const ModelTable models;
  auto tell = [&](std::string device, const std::string& portName, const char* kind) {
    setStringProperty(device, property::kPortname, portName);
    notify(device);
    log(category::kZez1Transport, kLogDetail,
        [&] { return StringBuilder("Zez1Discoverer::notifyObservers() ") << kind << " device=" << device; });
  };
  for (const auto& [key, device] : devices.configured)
    tell(device, makePortName(device, models), "configured");
  for (const auto& [key, device] : devices.unconfigured) tell(device, "", "unconfigured");
}

}  // namespace kiv
