/*
 * Makes one device for each text and calls begin() once the list is complete. Each network, known
 * by its broadcast address, has one listening socket, and what arrives there goes to all devices
 * that have this broadcast address at that moment.
 */
#include "platform/devices/zez1dev/Zez1Hall.h"

#include <algorithm>

namespace platform {

Zez1Hall::Zez1Hall(const std::vector<std::string>& devices, const std::string& folder) {
  for (const std::string& text : devices) {
    auto device = std::make_unique<Zez1Device>(loop_, datagrams_, Zez1Status::parse(text), folder,
                                               nextName(devices.size()));
    device->findFreeAddress = [this, one = device.get()] {
      // The search goes through all_ when it is called, so devices added after this one count as
      // well.
      return freeAddress(one->address(), 0xFFFFFF00, [&](uint32_t address) {
        return std::any_of(all_.begin(), all_.end(),
                           [&](auto* other) { return other->address() == address; });
      });
    };
    device->hasSettled = [this] { attendNetworks(); };
    all_.push_back(device.get());
    devices_.push_back(std::move(device));
  }
  begin();
}

void Zez1Hall::attendNetworks() {
  for (const Zez1Device* device : all_) {
    uint32_t broadcast = device->broadcast();
    auto& socket = networks_[broadcast];
    // Addresses ending in 50 and 51 share the broadcast ending in 255, so the second device finds
    // the socket of the first.
    if (!socket)
      socket =
          datagrams_.listen({broadcast, Zez1Device::kPort}, [this, broadcast](auto host, auto& datagram) {
            for (Zez1Device* one : all_)
              if (one->broadcast() == broadcast) one->hear(host, datagram, true);
          });
  }
}

}  // namespace platform
