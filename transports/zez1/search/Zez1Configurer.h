#pragma once
#include <string>

#include "framework/base/Guarded.h"
#include "framework/devices/Observer.h"

namespace kiv {

/// Gives a printer another address, or has it ask a DHCP server for one. It is made for one request and waits for the
/// printer to come back, which can take half a minute. The property texts are those of the Zez1Discoverer.
class Zez1Configurer : public Observer {
public:
  /// Answers 0, and the printer's new IpAddress in the text; otherwise
  ///
  ///   29    the printer has not come back
  ///   1227  somebody has the address already
  ///   1232  it has come back with an address of another network, which is in the text, too
  ///   1359  the text does not say enough, or the printer cannot be reached
  ///
  /// or why the printer could not be told to keep the address. 0 and kDhcpAddress mean DHCP.
  int setIpAddressDevice(std::string& properties, DWORD address);
  /// Gives a printer without an address a free one of its network. 1 when the setting "EnableAutoConfigure" forbids
  /// that, 50 when the network is no private one or has no free address.
  int autoConfigure(std::string& properties);
  /// The setting that all products share. The first one to ask enters what it wants itself, or 1.
  static bool isAutoConfigureEnabled();

  /// Whether a printer has an address of the network in which it was found. Raises a Win32Exception when the property
  /// text does not say that.
  static bool isConfigured(const std::string& properties);

private:
  using Observer::update;
  void update(const std::string& device) override;

  int configureDevice(std::string& properties, DWORD address);
  int enableDhcp(std::string& properties, DWORD marker);
  int writeAddress(std::string& properties, DWORD address);
  /// The text of the printer as it is now; empty when it does not answer.
  std::string findAgain(const std::string& properties);

  struct Search {
    std::string wanted;  // a MacAddress alone
    std::string found;   // the first text with it
  };
  Guarded<Search> search_;
};

}  // namespace kiv
