#include "transports/vud3/search/Vud3Discoverer.h"

#include <algorithm>

#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/ip/ModelTable.h"
#include "transports/ip/Networks.h"
#include "transports/vud3/connections/Vud3ConnectionManager.h"
#include "transports/vud3/hcp/HcpDiscoverer.h"
#include "transports/vud3/hcp/HcpMacAddress.h"
#include "transports/vud3/hcp/HcpUdpAdapter.h"
#include "transports/vud3/search/Vud3Channel.h"
#include "transports/vud3/search/Vud3Configurer.h"

namespace kiv {
namespace {

constexpr char kTransportName[] = "VUD3";
constexpr WORD kFirstPort = 9100;  // of the device on USB port 1

/// What is the same for all functions of a device.
std::string describe(const HcpDeviceRecord& device) {
  std::string text;
  Data mac = hexToBytes(device.macText);
  setByteArrayProperty(text, property::kMacAddress, mac.data(), static_cast<DWORD>(mac.size()));
  setStringProperty(text, property::kAddress, device.macText);
  setStringProperty(text, property::kTransport, kTransportName);
  setLongProperty(text, property::kSubnet, device.network.getSubnet());
  setLongProperty(text, property::kIpAddress, device.ipAddress);
  setLongProperty(text, property::kIpMask, device.ipMask);
  setLongProperty(text, property::kIpPort, kFirstPort - 1 + device.usbPort);
  setLongProperty(text, property::kVid, device.vendorId);
  setLongProperty(text, property::kPid, device.productId);
  setLongProperty(text, property::kUsbPort, device.usbPort);
  return text;
}

/// Which functions a device has. The product knows only its own model; any other can at least print.
std::vector<std::string> getDeviceKinds(const HcpDeviceRecord& device) {
  LocalizedSettings settings;
  std::vector<std::string> kinds;
  DWORD ownModel;
  if (!settings.getLong("Runtime\\", "DefaultModelId", ownModel, kProductKey)) return kinds;
  if (ownModel != (DWORD{device.vendorId} << 16 | device.productId)) return {"CpdPrinter"};
  settings.getSupportedDevices(kinds, kTransportName);
  return kinds;
}

/// "Vorn_X100_Series_1A2B3C_P1"; empty for a model that no product has brought.
void setPortName(std::string& device, const ModelTable& models) {
  std::string address, name;
  DWORD usbPort, vid, pid;
  if (getStringProperty(device, property::kAddress, address) ||
      getLongProperty(device, property::kUsbPort, usbPort) || getLongProperty(device, property::kVid, vid) ||
      getLongProperty(device, property::kPid, pid))
    return;
  if (models.getModelName(vid << 16 | pid, name)) {
    std::ranges::replace(name, ' ', '_');
    name += "_" + address.substr(std::min<size_t>(6, address.size()), 6) + "_P" + std::to_string(usbPort);
  }
  setStringProperty(device, property::kPortname, name);
}

void logNetworks(const char* caller, const std::vector<UdpEndpoint>& networks) {
  for (const UdpEndpoint& network : networks)
    log(category::kVud3Transport, kLogDetail, [&] {
      std::string text;
      setLongProperty(text, property::kIpAddress, network.address);
      setLongProperty(text, property::kIpPort, network.port);
      setLongProperty(text, property::kIpMask, network.mask);
      return StringBuilder(caller) << " network=" << text;
    });
}

/// For whoever wonders why a device is not found again: the networks that the settings name.
void logSettings(const SearchSettings& settings) {
  if (!shouldLog(category::kVud3Transport, kLogDetail)) return;
  int code = guard([&] {
    if (settings.searchesLocalSubnet())
      logNetworks("Vud3Discoverer::getLocalNetworks()", getLocalNetworks(kFirstPort));
    logNetworks("Vud3Discoverer::getAdditionalNetworks()",
                getRemoteNetworks(settings.getRemoteSubnets(), kFirstPort));
  });
  if (code)
    log(category::kVud3Transport, kLogDetail,
        [&] { return StringBuilder("Vud3Discovery::Vud3GetDiscoveryParameters() exception=") << code; });
}

/// Empty when the property text does not say enough.
std::string makeHandleKey(const std::string& device) {
  std::string address;
  DWORD port;
  if (getStringProperty(device, property::kAddress, address) ||
      getLongProperty(device, property::kIpPort, port))
    return "";
  return address + "_" + std::to_string(port);
}

bool isOpen(DWORD handle) {
  constexpr std::pair<const char*, const char*> kFunctions[] = {
      {"CpdPrinter", connection::kBidi}, {"CpdScanner", connection::kBidi}, {"CpdHid", connection::kAlert}};
  return std::ranges::any_of(kFunctions, [=](const auto& function) {
    std::string device;
    setStringProperty(device, property::kDevice, function.first);
    setLongProperty(device, property::kHandle, handle);
    return Vud3ConnectionManager::getInstance().hasConnection(device, function.second);
  });
}

}  // namespace

Vud3Discoverer::Vud3Discoverer()
    : NetworkDiscoverer("Vud3\\Settings\\"),
      handles_("QN__VUD3HANDLES", "VUD3\\", 0x4800, isOpen, [](const Win32Exception& failure) {
        log(category::kVud3Transport, kLogError,
            [&] { return StringBuilder("Vud3DeviceHandles::get() exception=") << failure.getCode(); });
      }) {}

int Vud3Discoverer::doDiscover(const std::string&) {
  TraceScope trace(category::kVud3Transport, "Vud3Discoverer::doDiscover()");
  return trace.result(guard([&] { notifyObservers(search()); }));
}

int Vud3Discoverer::doDiscoverSpecific(const std::string& properties) {
  TraceScope trace(category::kVud3Transport, [&] {
    return StringBuilder("Vud3Discoverer::doDiscoverSpecific() transportString=") << properties;
  });
  std::string wanted;
  if (getStringProperty(properties, property::kAddress, wanted)) return trace.result(ERROR_INVALID_PARAMETER);
  logSettings(settings_);
  return trace.result(guard([&] {
    FoundDevices devices = search();
    devices.keepIf([&](const std::string& device) {
      std::string address;
      if (getStringProperty(device, property::kAddress, address) || address != wanted) return false;
      log(category::kVud3Transport, kLogDetail,
          [&] { return StringBuilder("Vud3Discoverer::filterDiscoveryResults() found value=") << address; });
      return true;
    });
    notifyObservers(devices);
  }));
}

std::optional<DWORD> Vud3Discoverer::locate(const std::string& properties, ReaderRun& run) const {
  std::string wanted;
  if (getStringProperty(properties, property::kAddress, wanted)) return std::nullopt;
  std::optional<DWORD> first;
  for (const HcpDeviceRecord& device : HcpDiscoverer::getInstance().getLatest(getRemoteSubnets(), run)) {
    if (device.macText != wanted || !device.hasAddress()) continue;
    if (device.ipAddress == getNumber(properties, property::kIpAddress)) return device.ipAddress;
    if (!first) first = device.ipAddress;
  }
  return first;
}

std::string Vud3Discoverer::getRemoteSubnets() const {
  std::string subnets = settings_.getRemoteSubnets();
  widenRemoteSubnets(subnets);
  return subnets;
}

FoundDevices Vud3Discoverer::search() {
  return searches_.run([this] { return askNetworks(); });
}

FoundDevices Vud3Discoverer::askNetworks() {
  accepted_.set({});
  log(category::kVud3Transport, kLogDetail,
      [&] { return StringBuilder("Vud3Discoverer::startDiscovery() parameters=") << settings_.read(); });
  std::vector<HcpDeviceRecord> found = HcpDiscoverer::getInstance().discover(getRemoteSubnets());

  FoundDevices devices = accepted_.change([](FoundDevices& accepted) { return std::exchange(accepted, {}); });
  for (const HcpDeviceRecord& device : found) {
    std::string text = describe(device);
    for (const std::string& kind : getDeviceKinds(device)) {
      const DWORD channel = getVud3Channel(kind);
      if (channel == 0) continue;
      setStringProperty(text, property::kDevice, kind);
      setLongProperty(text, property::kChannelId, channel);
      std::string key = (StringBuilder(device.macText)
                         << "_" << kFirstPort - 1 + device.usbPort << "_" << device.usbPort << "_" << channel)
                            .str();
      devices.add(key, text, Vud3Configurer::isConfigured(text));
    }
  }
  devices.setHandles(handles_, makeHandleKey);
  return devices;
}

void Vud3Discoverer::notifyObservers(const FoundDevices& devices) {
  const ModelTable models;
  for (auto [key, device] : devices.configured) {
    setPortName(device, models);
    notify(device);
  }
  for (auto [key, device] : devices.unconfigured) {
    setStringProperty(device, property::kPortname, "");
    notify(device);
  }
}

void Vud3Discoverer::accept(const std::string& properties) {
  BYTE mac[6];
  DWORD length, ipPort, portId, channel;
  if (getByteArrayProperty(properties, property::kMacAddress, mac, sizeof mac, length) ||
      length != sizeof mac || getLongProperty(properties, property::kIpPort, ipPort) ||
      getLongProperty(properties, property::kPortId, portId) ||
      getLongProperty(properties, property::kChannelId, channel))
    return;
  std::string key =
      (StringBuilder(mac, sizeof mac) << "_" << ipPort << "_" << portId << "_" << channel).str();
  accepted_.change([&](FoundDevices& devices) {
    const bool isConfigured = Vud3Configurer::isConfigured(properties);
    if (!devices.add(key, properties, isConfigured)) return;
    log(category::kVud3Transport, kLogDetail, [&] {
      return StringBuilder("Vud3Discoverer::accept() ")
             << (isConfigured ? "configured" : "unconfigured") << " device=" << properties;
    });
  });
}

}  // namespace kiv
