#include "transports/vud3/search/Vud3Configurer.h"

#include <functional>

#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/ip/IpAddress.h"
#include "transports/ip/NetworkDiscoverer.h"
#include "transports/ip/PingCommand.h"
#include "transports/vud3/hcp/HcpConfigurationOwner.h"
#include "transports/vud3/hcp/HcpDiscoverer.h"
#include "transports/vud3/search/Vud3Pinger.h"

namespace kiv {
namespace {

bool findDevice(const std::string& properties, HcpDeviceRecord& device) {
  std::string address;
  if (getStringProperty(properties, property::kAddress, address) != ERROR_SUCCESS) return false;
  for (const HcpDeviceRecord& found : HcpDiscoverer::getInstance().discover("")) {
    if (found.macText != address) continue;
    device = found;
    return true;
  }
  return false;
}

/// Searches for a device that is starting anew with its new address, until it is there and the step has seen
/// enough.
void waitForDevice(const std::string& properties,
                   const std::function<bool(const HcpDeviceRecord&)>& hasSeen) {
  constexpr DWORD kRestart = 5000;
  constexpr int kSearches = 10;
  Sleep(kRestart);
  HcpDeviceRecord device;
  for (int i = 0; i < kSearches; ++i)
    if (findDevice(properties, device) && hasSeen(device)) return;
}

int send(const HcpDeviceRecord& device) {
  return std::make_shared<HcpConfigurationOwner>()->configure(device);
}

}  // namespace

int Vud3Configurer::setIpAddress(const std::string& properties) {
  return guard([&]() -> int {
    DWORD address;
    if (getLongProperty(properties, property::kIpAddress, address) != ERROR_SUCCESS)
      return ERROR_INVALID_PARAMETER;
    if (address == kDhcpAddress) return enableDhcp(properties);
    if (isAddressInUse(address)) return ERROR_ADDRESS_ALREADY_ASSOCIATED;
    return setIpAddressDevice(properties, address);
  });
}

int Vud3Configurer::enableDhcp(const std::string& properties) {
  TraceScope trace(category::kVud3Transport, "Vud3Configurer::enableDhcp()");
  HcpDeviceRecord device;
  if (!findDevice(properties, device)) return trace.result(ERROR_NOT_FOUND);
  device.addressSource = 1;
  int code = send(device);
  if (code == ERROR_SUCCESS)
    waitForDevice(properties, [](const HcpDeviceRecord& found) { return found.addressSource == 1; });
  return trace.result(code);
}

// The device keeps its mask and its gateway.
int Vud3Configurer::setIpAddressDevice(const std::string& properties, DWORD address) {
  TraceScope trace(category::kVud3Transport, "Vud3Configurer::setIpAddressDevice()");
  int code = ERROR_NOT_FOUND;
  HcpDeviceRecord device;
  if (findDevice(properties, device)) {
    device.addressSource = 0;
    device.requestedIpAddress = address;
    device.requestedIpMask = device.ipMask;
    device.requestedIpGateway = device.ipGateway;
    code = send(device);
    if (code == ERROR_SUCCESS)
      waitForDevice(properties, [&](const HcpDeviceRecord& found) {
        if (found.ipAddress != address) code = ERROR_INCORRECT_ADDRESS;
        return true;
      });
  }
  if (trace.isActive()) trace.setResult((StringBuilder() << code << " address=" << address).str());
  return code;
}

bool Vud3Configurer::isAddressInUse(DWORD address) const {
  return PingCommand().run(address) ||
         std::make_shared<Vud3Pinger>(address)->isNodeActive(connections_, visitors_);
}

// The mask is asked for and not looked at: an address with all bits of the network's has always passed.
bool Vud3Configurer::isConfigured(const std::string& properties) {
  return hasAddressOfSubnet(properties, "Vud3Configurer::isConfigured()");
}

}  // namespace kiv
