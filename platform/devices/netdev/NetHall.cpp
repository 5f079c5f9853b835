#include "platform/devices/netdev/NetHall.h"

#include <algorithm>

#include "platform/computer/Bytes.h"

namespace platform {
namespace {

constexpr uint16_t kQueries = 5353;
constexpr uint16_t kRequests = 9580;

}  // namespace

NetHall::NetHall(const std::vector<std::string>& devices, const std::string& folder) {
  for (const std::string& text : devices) {
    auto device = std::make_unique<NetDevice>(loop_, datagrams_, NetworkSettings::parse(text), folder,
                                              nextName(devices.size()));
    all_.push_back(device.get());
    devices_.push_back(std::move(device));
  }
  begin();
}

void NetHall::attendNetworks() {
  for (const NetDevice* device : all_) {
    uint32_t broadcast = device->settings().broadcast();
    auto& sockets = networks_[broadcast];
    if (sockets.empty())
      sockets = {
          datagrams_.listen({broadcast, kQueries},
                            [this, broadcast](auto host, auto& bytes) { hearQuery(host, broadcast, bytes); }),
          datagrams_.listen({broadcast, kRequests},
                            [this](auto host, auto& bytes) { hearRequest(host, bytes); })};
  }
}

void NetHall::hearQuery(InternetPlace host, uint32_t broadcast, const std::string& datagram) {
  diary().record(textOf({broadcast, kQueries}), '<', datagram);
  if (!isDiscoveryQuery(datagram))
    return diary().fail("no device knows the query " + hex(datagram.substr(0, 64)));
  for (NetDevice* device : all_)
    if (device->settings().broadcast() == broadcast) device->answerQuery(host);
}

void NetHall::hearRequest(InternetPlace host, const std::string& datagram) {
  AddressRequest request = AddressRequest::parse(datagram);
  auto found = std::find_if(all_.begin(), all_.end(),
                            [&](auto* one) { return one->settings().wireHardware() == request.hardware; });
  Diary& whose = found == all_.end() ? diary() : (*found)->diary();
  whose.record(textOf(host), '<', datagram);
  if (request.mistake.empty() && found == all_.end()) request.mistake = "no device has that number";
  if (!request.mistake.empty()) return whose.fail("request for an address: " + request.mistake);
  try {
    const NetworkSettings& settings = (*found)->settings();
    (*found)->configure(host, request, freeAddress(settings.address, settings.mask, [&](uint32_t address) {
                          return std::any_of(all_.begin(), all_.end(),
                                             [&](auto* one) { return one->settings().address == address; });
                        }));
    attendNetworks();
  } catch (const std::system_error& error) {
    whose.fail(std::string("the new address cannot be had: ") + error.what());
  }
}

}  // namespace platform
