#include "transports/vud3/connections/Vud3AddressOwner.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "protocols/bytes/ByteReader.h"
#include "transports/ip/UdpSocket.h"
#include "transports/vud3/connections/Vud3Message.h"
#include "transports/vud3/hcp/HcpDiscoverer.h"
#include "transports/vud3/hcp/HcpMacAddress.h"

namespace kiv {
namespace {

/// Of the device that has sent a cache; empty for any other message.
std::string readHardwareAddress(const Data& answer) {
  constexpr size_t kAt = 24, kSize = 6;
  DWORD type;
  const bool isCache = isVud3ControlMessage(answer, type) && type == kVud3Cache;
  return isCache && answer.size() >= kAt + kSize ? std::string(ByteReader(answer).part(kAt, kSize)) : "";
}

}  // namespace

void expectVud3Device(const SocketAddress& place, const std::string& hardwareAddress) {
  constexpr int kQuestions = 3;
  constexpr DWORD kPatience = 300;
  if (hardwareAddress.empty()) return;
  std::string owner;
  guard([&] {
    UdpSocket socket;
    socket.connect(place);
    for (int question = 0; question < kQuestions && owner.empty(); ++question) {
      Data request = makeCacheRequest(), answer;
      socket.send(request);
      if (socket.hasArrived(kPatience) && socket.receive(answer)) owner = readHardwareAddress(answer);
    }
  });
  const auto isOwner = [&](const std::string& macText) {
    const Data address = hexToBytes(macText);
    return owner == textOf(address) || owner == textOf(reverseMacBits(address));
  };
  if (owner.empty() || isOwner(hardwareAddress)) return;
  const auto found = HcpDiscoverer::getInstance().getJustFound();
  const bool isWantedThere = std::ranges::any_of(found, [&](const HcpDeviceRecord& device) {
    return device.macText == hardwareAddress && device.ipAddress == place.getAddress();
  });
  if (!isWantedThere || std::ranges::any_of(found, isOwner, &HcpDeviceRecord::macText))
    throw Win32Exception("another device has the address", ERROR_ADDRESS_ALREADY_ASSOCIATED);
}

}  // namespace kiv
