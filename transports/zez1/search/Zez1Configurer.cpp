#include "transports/zez1/search/Zez1Configurer.h"

#include <random>

#include "framework/devices/Attachment.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/common/OwnConnection.h"
#include "transports/common/SharedOwner.h"
#include "transports/ip/LocalHost.h"
#include "transports/ip/PingCommand.h"
#include "transports/zez1/connections/Zez1ConnectionFactories.h"
#include "transports/zez1/connections/Zez1InternalVisitors.h"
#include "transports/zez1/search/Zez1DeviceText.h"
#include "transports/zez1/search/Zez1Discoverer.h"
#include "transports/zez1/search/Zez1Pinger.h"

namespace kiv {
namespace {

bool isAddressInUse(DWORD address) {
  return PingCommand().run(address) || std::make_shared<Zez1Pinger>(address)->isNodeActive();
}

// The mask is no mask of an address here: it only has to agree with the subnet.
bool isOnSubnet(const std::string& properties) {
  const DWORD subnet = getNumber(properties, property::kSubnet);
  return hasNumbers(properties, {property::kIpAddress, property::kIpMask, property::kSubnet}) &&
         (getNumber(properties, property::kIpAddress) & subnet) ==
             (getNumber(properties, property::kIpMask) & subnet);
}

int copyIpAddress(const std::string& from, std::string& to) {
  DWORD address;
  if (getLongProperty(from, property::kIpAddress, address) != ERROR_SUCCESS) return ERROR_INTERNAL_ERROR;
  return setLongProperty(to, property::kIpAddress, address);
}

/// To all of the printer's network: it has no address to which one could speak.
int sendConfiguration(const std::string& properties, DWORD address) {
  const Data mac = getZez1MacAddress(properties);
  std::string nickname, toAll = properties;
  if (mac.size() == 0 || getStringProperty(properties, property::kNickname, nickname) != ERROR_SUCCESS)
    return ERROR_INTERNAL_ERROR;
  setLongProperty(toAll, property::kIpAddress, getNumber(properties, property::kBroadcast));
  const auto owner = std::make_shared<SharedOwner>();
  OwnConnection connection(Zez1ConnectionFactories::getInstance(), *owner, connection::kCache, toAll);
  if (!connection) return ERROR_INTERNAL_ERROR;
  Zez1ConfigurationVisitor configuration(*owner, mac, address, nickname);
  (*connection).doAccept(configuration);
  return ERROR_SUCCESS;
}

/// 0 when there is none.
DWORD pickFreeAddress(DWORD subnet) {
  constexpr int kAttempts = 10;
  const DWORD hostMask = LocalHost().getHostMaskFor(subnet);
  if (hostMask <= 1) return 0;
  std::minstd_rand random(GetTickCount());
  for (int i = 0; i < kAttempts; ++i) {
    const DWORD candidate = static_cast<DWORD>(random()) % (hostMask - 1) | subnet;
    if (candidate != subnet && !isAddressInUse(candidate)) return candidate;
  }
  return 0;
}

bool isPrivate(DWORD subnet) {
  constexpr DWORD kLinkLocal = 0xA9FE0000, kClassC = 0xC0A80000;
  const DWORD network = subnet & 0xFFFF0000;
  return network == kLinkLocal || network == kClassC;
}

}  // namespace

bool Zez1Configurer::isConfigured(const std::string& properties) {
  return hasAddressOfSubnet(properties, "Zez1Configurer::isConfigured()");
}

int Zez1Configurer::setIpAddressDevice(std::string& properties, DWORD address) {
  TraceScope trace(category::kZez1Transport, [=] {
    return StringBuilder("Zez1Configurer::setIpAddressDevice() transportString=")
           << properties << " new address=" << address;
  });
  if (isZez1DhcpAddress(address)) return trace.result(enableDhcp(properties, address));
  if (isAddressInUse(address)) return trace.result(ERROR_ADDRESS_ALREADY_ASSOCIATED);
  int code = configureDevice(properties, address);
  if (code == ERROR_SUCCESS) code = writeAddress(properties, address);
  return trace.result(code);
}

bool Zez1Configurer::isAutoConfigureEnabled() {
  constexpr char kKey[] = "Zez1\\Settings\\", kName[] = "EnableAutoConfigure";
  DWORD productsWish = 1;
  if (!LocalizedSettings().getLong(kKey, kName, productsWish, kProductKey)) productsWish = 1;
  return readSetting(kName, productsWish, kKey, kSharedKey);
}

int Zez1Configurer::autoConfigure(std::string& properties) {
  if (!isAutoConfigureEnabled()) return ERROR_INVALID_FUNCTION;
  const DWORD subnet = getNumber(properties, property::kSubnet);
  const DWORD address = isPrivate(subnet) ? pickFreeAddress(subnet) : 0;
  return address ? setIpAddressDevice(properties, address) : ERROR_NOT_SUPPORTED;
}

int Zez1Configurer::configureDevice(std::string& properties, DWORD address) {
  constexpr DWORD kRestart = 5000;
  if (!hasNumbers(properties, {property::kSubnet, property::kIpMask, property::kBroadcast}))
    return ERROR_INTERNAL_ERROR;
  if (int code = sendConfiguration(properties, address)) return code;
  Sleep(kRestart);
  const std::string found = findAgain(properties);
  if (found.empty()) return ERROR_WRITE_FAULT;
  if (copyIpAddress(found, properties) != ERROR_SUCCESS) return ERROR_INTERNAL_ERROR;
  return isOnSubnet(properties) ? ERROR_SUCCESS : ERROR_HOST_UNREACHABLE;
}

// A printer that has no address after all that time is left to its search: the next open finds it by its hardware
// address.
int Zez1Configurer::enableDhcp(std::string& properties, DWORD marker) {
  constexpr DWORD kRestart = 2000;
  constexpr int kSearches = 20;
  TraceScope trace(category::kZez1Transport, [=] {
    return StringBuilder("Zez1Configurer::enableDhcp() transportString=") << properties;
  });
  if (int code = sendConfiguration(properties, marker)) return trace.result(code);
  Sleep(kRestart);
  for (int i = 0; i < kSearches; ++i) {
    const std::string found = findAgain(properties);
    if (found.empty()) continue;
    DWORD address;
    if (getLongProperty(found, property::kIpAddress, address) != ERROR_SUCCESS)
      return trace.result(ERROR_INTERNAL_ERROR);
    log(category::kZez1Transport, kLogDetail,
        [=] { return StringBuilder("Zez1Configurer::enableDhcp() current device address=") << address; });
    if (address != marker) return trace.result(copyIpAddress(found, properties));
  }
  return trace.result(ERROR_SUCCESS);
}

int Zez1Configurer::writeAddress(std::string& properties, DWORD address) {
  constexpr int kAttempts = 10;
  constexpr DWORD kPause = 500;
  std::string moved = properties;
  if (int code = setLongProperty(moved, property::kIpAddress, address)) return code;
  const auto owner = std::make_shared<SharedOwner>();
  OwnConnection connection(Zez1ConnectionFactories::getInstance(), *owner, connection::kBidi, moved);
  if (!connection) return ERROR_INTERNAL_ERROR;
  int code = ERROR_SUCCESS;
  for (int i = 0; i < kAttempts; ++i) {
    code = (*connection).open();
    if (code == ERROR_SUCCESS) {
      Zez1NpaAddressVisitor visitor(*owner, address);
      (*connection).doAccept(visitor);
      (*connection).release();
      if (visitor.getResult() == ERROR_SUCCESS) properties = moved;
      return visitor.getResult();
    }
    Sleep(kPause);
  }
  return code;
}

std::string Zez1Configurer::findAgain(const std::string& properties) {
  const Data mac = getZez1MacAddress(properties);
  std::string wanted;
  setByteArrayProperty(wanted, property::kMacAddress, mac.data(), static_cast<DWORD>(mac.size()));
  search_.set({wanted, ""});
  {
    Attachment attachment(*this, Zez1Discoverer::getInstance());
    Zez1Discoverer::getInstance().doDiscoverSpecific(wanted);
  }
  return search_.get().found;
}

// Others may be searching, too, and what they find comes here as well.
void Zez1Configurer::update(const std::string& device) {
  search_.change([&](Search& search) {
    if (search.found.empty() && isSameZez1Printer(device, search.wanted)) search.found = device;
  });
}

}  // namespace kiv
