#include "outside/ipv4/PrintServers.h"

#include <algorithm>
#include <cstring>
#include <map>

#include "framework/base/Exception.h"
#include "protocols/bytes/ByteReader.h"
#include "transports/ip/ElapsedTimer.h"
#include "transports/ip/IpAddress.h"
#include "transports/ip/IpLibrary.h"
#include "transports/ip/UdpSocket.h"
#include "transports/vud3/connections/Vud3Message.h"

namespace kiv {
namespace {

constexpr WORD kFirstPort = 9100;
constexpr const char* kPortTypes[] = {"Lpt1", "Com1", "Usb1", "Usb2"};

bool waitForAnswer(const UdpSocket& socket, const ElapsedTimer& timer) {
  constexpr DWORD kPatience = 1000;
  const DWORD elapsed = timer.elapsed();
  if (elapsed >= kPatience) return false;
  FD_SET readable{1, {socket.getHandle()}};
  const TIMEVAL limit{0, static_cast<LONG>(kPatience - elapsed) * 1000};
  return IpLibrary::getInstance().select(0, &readable, nullptr, nullptr, &limit) == 1;
}

}  // namespace

std::vector<PrintServer> findPrintServers(const std::vector<DWORD>& addresses) {
  if (addresses.empty()) return {};
  UdpSocket socket;
  socket.bind({INADDR_ANY, 0});
  Data question = makeCacheRequest();
  for (DWORD address : addresses)
    for (size_t i = 0; i < std::size(kPortTypes); ++i)
      socket.sendTo(question, {address, static_cast<WORD>(kFirstPort + i)});

  std::map<std::pair<DWORD, WORD>, PrintServer> found;
  for (const ElapsedTimer timer; waitForAnswer(socket, timer);)
    guard([&] {  // one that cannot be received says nothing about the next
      Data answer;
      SocketAddress sender;
      DWORD type;
      if (!socket.receiveFrom(answer, sender) || !isVud3ControlMessage(answer, type) || type != kVud3Cache)
        return;
      const std::string_view hardwareAddress = ByteReader(answer).part(24, 6);
      found.insert_or_assign({sender.getAddress(), sender.getPort()},
                             PrintServer{sender.getAddress(), sender.getPort(),
                                         Data(hardwareAddress.data(), hardwareAddress.size())});
    });
  std::vector<PrintServer> servers;
  for (auto& [place, server] : found) servers.push_back(std::move(server));
  return servers;
}

std::string getPortType(WORD port) {
  return kPortTypes[static_cast<size_t>(port - kFirstPort) % std::size(kPortTypes)];
}

WORD findPort(const std::string& portType) {
  auto found = std::ranges::find(kPortTypes, portType);
  return static_cast<WORD>(kFirstPort + (found == std::end(kPortTypes) ? 0 : found - kPortTypes));
}

std::optional<DWORD> findAddress(const std::string& host) {
  const IpLibrary& network = IpLibrary::getInstance();
  const DWORD address = parseIpAddress(host);
  if (address != INADDR_NONE) return address;
  const HOSTENT* known = network.gethostbyname(host.c_str());
  if (!known || !known->h_addr_list[0]) return std::nullopt;
  ULONG first;
  std::memcpy(&first, known->h_addr_list[0], sizeof first);
  return network.ntohl(first);
}

}  // namespace kiv
