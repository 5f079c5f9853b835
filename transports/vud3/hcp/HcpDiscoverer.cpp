#include "transports/vud3/hcp/HcpDiscoverer.h"

#include "framework/base/Singleton.h"
#include "framework/devices/TransportNames.h"
#include "transports/common/OwnConnection.h"
#include "transports/ip/Networks.h"
#include "transports/ip/WinSockException.h"
#include "transports/vud3/hcp/HcpConnectionFactory.h"

namespace kiv {
namespace {

// A late thread may still keep it for a moment.
Singleton<std::shared_ptr<HcpDiscoverer>> instance;

}  // namespace

HcpDiscoverer& HcpDiscoverer::getInstance() {
  return *instance.get([] { return new std::shared_ptr<HcpDiscoverer>(new HcpDiscoverer); });
}

void HcpDiscoverer::destroyInstance() {
  instance.destroy();
}

std::vector<HcpDeviceRecord> HcpDiscoverer::discover(const std::string& remoteSubnets) {
  const Turn turn = takeTurn();
  search(remoteSubnets, sleepThrough);
  return devices_.get();
}

std::vector<HcpDeviceRecord> HcpDiscoverer::getLatest(const std::string& remoteSubnets, ReaderRun& run) {
  constexpr DWORD kPeace = 10'000;
  const Turn turn = takeTurn(1);
  if (!turn) return {};
  if (!sinceSearch_ || sinceSearch_->elapsed() >= kPeace)
    search(remoteSubnets, [&](DWORD milliseconds) { return run.sleep(milliseconds); });
  return devices_.get();
}

std::vector<HcpDeviceRecord> HcpDiscoverer::getJustFound() {
  constexpr DWORD kJust = 60'000, kPatience = 5000;
  const Turn turn = takeTurn(kPatience);
  if (!turn || !sinceSearch_ || sinceSearch_->elapsed() >= kJust) return {};
  return devices_.get();
}

void HcpDiscoverer::search(const std::string& remoteSubnets, const SearchPause& pause) {
  for (const auto& networks : {getLocalNetworks(HcpDiscoveryProtocol::kPort),
                               getRemoteNetworks(remoteSubnets, HcpDiscoveryProtocol::kPort)})
    for (const UdpEndpoint& network : networks) networks_.insert_or_assign(network.address, network);

  devices_.set({});
  int failure = ERROR_SUCCESS;
  bool asked = false, goesOn = true;
  for (const auto& [address, network] : networks_) {
    int code = guard([&] { goesOn = ask(network, pause); });
    if (code)
      failure = code;
    else
      asked = true;
    if (!goesOn) break;
  }
  sinceSearch_.emplace();
  if (!asked && failure) throw WinSockException("HcpDiscoverer::discover()", failure);
}

bool HcpDiscoverer::ask(const UdpEndpoint& network, const SearchPause& pause) {
  constexpr DWORD kPatience = 2000;
  HcpDiscoveryConnectionFactory factory;
  OwnConnection connection(factory, *this, connection::kDiscovery,
                           HcpUdpAdapter::makeTransportString(network));
  HcpDiscoveryVisitor question(*this);
  (*connection).doAccept(question);
  return pause(kPatience);
}

void HcpDiscoverer::addDevice(const HcpDeviceRecord& device) {
  constexpr size_t kAtMost = 1000;
  devices_.change([&](std::vector<HcpDeviceRecord>& devices) {
    if (devices.size() < kAtMost) devices.push_back(device);
  });
}

}  // namespace kiv
