#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// Where the users of this computer want a transport to search, a property text that all products share:
///
///   <LocalSubnet>1</LocalSubnet><RemoteSubnets>10.1.2.0:255.255.255.0;</RemoteSubnets>
class SearchSettings {
public:
  /// The transport's part of the settings, such as "Vud3\Settings\".
  explicit SearchSettings(std::string subKey) : subKey_(std::move(subKey)) {}

  /// Only the own networks, when nobody has said anything.
  std::string read() const;
  /// Empty then.
  std::string readStored() const;
  bool searchesLocalSubnet() const;
  /// See Networks.h.
  std::string getRemoteSubnets() const;

  /// The answers of Discoverer::doGetDiscoveryDefaults and doSetDiscoveryDefaults. Whoever asks for them
  /// finds them in the registry from then on.
  int get(char* buffer, DWORD size, DWORD* needed) const;
  /// 87 for a text that does not say whether to search the own networks.
  int set(const std::string& text) const;

private:
  const std::string subKey_;
};

}  // namespace kiv
