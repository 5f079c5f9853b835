#pragma once
#include <array>
#include <functional>
#include <optional>
#include <set>

#include "framework/devices/Discoverer.h"
#include "transports/ip/DeviceHandles.h"
#include "transports/ip/SearchSettings.h"
#include "transports/ip/TextMap.h"

namespace kiv {

/// A number in a device's property text; 0 when it is missing.
DWORD getNumber(const std::string& properties, const char* descriptor);
bool hasNumbers(const std::string& properties, std::initializer_list<const char*> descriptors);
/// Whether a device has an address of the network in which it was found. Raises a Win32Exception in the name of
/// whoever asks when its property text does not say that.
bool hasAddressOfSubnet(const std::string& properties, const char* asker);

/// The property texts that a search has gathered, by what tells the devices apart.
struct FoundDevices {
  DeviceMap configured;  // they have an address of their network
  DeviceMap unconfigured;

  /// One that is found twice counts once, and better with an address than without. Anybody can answer in the name of a
  /// device: so the address counts that its record has, else the first one. False when the text is dropped.
  bool add(const std::string& key, const std::string& properties, bool isConfigured);
  /// Writes its handle into each text, but for those that can have none. `makeKey` tells from a text what the device is
  /// called in the table; nothing for one that has no place there.
  void setHandles(DeviceHandles& handles,
                  const std::function<std::string(const std::string& properties)>& makeKey);
  template <class Condition>
  void keepIf(Condition isWanted) {
    for (DeviceMap* map : {&configured, &unconfigured})
      map->eraseIf([&](const std::string& properties) { return !isWanted(properties); });
  }

private:
  using Place = std::pair<std::array<BYTE, 6>, DWORD>;  // a MacAddress, and the IpAddress

  static Place placeOf(const std::string& properties);
  bool isWhereItWas(const std::string& properties);

  std::optional<std::set<Place>> stored_;  // by the printers' records; read once a device is found twice
};

/// Searches where the settings say.
class NetworkDiscoverer : public Discoverer {
public:
  int doGetDiscoveryDefaults(char* buffer, DWORD size, DWORD* needed) override {
    return settings_.get(buffer, size, needed);
  }
  int doSetDiscoveryDefaults(const std::string& text) override { return settings_.set(text); }

protected:
  /// See SearchSettings.
  explicit NetworkDiscoverer(std::string subKey) : settings_(std::move(subKey)) {}

  const SearchSettings settings_;
};

}  // namespace kiv
