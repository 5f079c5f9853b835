/*
 * Tells which interfaces the computer has, which own address leads to another one, and whether
 * somebody is at an address. If the computer's settings name an interface, the settings alone
 * describe interfaces and routes; otherwise the machine is asked. Addresses are numbers in host
 * byte order throughout and are converted where the machine's calls hand them over.
 */
#include "platform/winsock/Network.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netpacket/packet.h>
#include <sys/socket.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <map>
#include <sstream>

#include "platform/base/Descriptor.h"
#include "platform/base/Immortal.h"
#include "platform/base/Root.h"
#include "platform/winsock/MachinesPlace.h"

namespace platform {
namespace {

// A network behind others, and the own address from which it is reached.
struct Route {
  NetworkInterface network;  // its address is one of the network
  uint32_t ownAddress;
};

/// "127.7.0.1/255.255.255.0". An address that is none is 0.0.0.0, which reaches nobody.
NetworkInterface networkIn(const std::string& text) {
  // Without a slash both minima fall on the end of the text, so the mask part is empty and becomes
  // 255.255.255.255.
  size_t slash = std::min(text.find('/'), text.size());
  return {addressIn(text.substr(0, slash)).value_or(0),
          addressIn(text.substr(std::min(slash + 1, text.size()))).value_or(~0u)};
}

/// "0200000000FE". A computer whose adapter has no number gets one that stays the same.
std::array<uint8_t, 6> hardwareIn(const std::string& text, uint32_t address) {
  if (text.size() != 12 || text.find_first_not_of("0123456789ABCDEFabcdef") != std::string::npos)
    return {2, 0, uint8_t(address >> 24), uint8_t(address >> 16), uint8_t(address >> 8), uint8_t(address)};
  std::array<uint8_t, 6> hardware;
  for (size_t i = 0; i < hardware.size(); ++i)
    hardware[i] = static_cast<uint8_t>(std::stoul(text.substr(2 * i, 2), nullptr, 16));
  return hardware;
}

struct OwnNetwork {
  std::vector<NetworkInterface> interfaces;
  std::vector<Route> routes;
  std::vector<uint32_t> alive;

  OwnNetwork() {
    for (const std::string& line : computerSettings("interface")) {
      auto words = wordsOf(line);
      interfaces.push_back(networkIn(words[0]));
      // Comes after the address has been read, because a missing hardware number is made from it.
      interfaces.back().hardware = hardwareIn(words[1], interfaces.back().address);
    }
    for (const std::string& line : computerSettings("route")) {
      auto words = wordsOf(line);
      routes.push_back({networkIn(words[0]), addressIn(words[1]).value_or(0)});
    }
    for (const std::string& line : computerSettings("alive"))
      alive.push_back(addressIn(wordsOf(line)[0]).value_or(0));
  }

  /// The first two; behind them there may be a comment.
  static std::array<std::string, 2> wordsOf(const std::string& line) {
    // Words that the line lacks stay empty, so both places can be read in any case; an empty one
    // then gets the default of whoever parses it.
    std::array<std::string, 2> words;
    std::istringstream(line) >> words[0] >> words[1];
    return words;
  }
};

const OwnNetwork& ownNetwork() {
  return immortal<OwnNetwork>();
}

uint32_t addressOf(const sockaddr* address) {
  // An interface may come without a netmask, which counts as 0. Anything else has to be an IPv4
  // address, since the family is not looked at here.
  return address ? ntohl(reinterpret_cast<const sockaddr_in*>(address)->sin_addr.s_addr) : 0;
}

std::vector<NetworkInterface> machinesInterfaces() {
  ifaddrs* list;
  if (getifaddrs(&list) != 0) return {};
  std::vector<NetworkInterface> interfaces;
  std::map<std::string, std::array<uint8_t, 6>> hardware;
  // getifaddrs reports the hardware address in an entry apart from the IPv4 one, so a first pass
  // collects them by interface name. An interface without such an entry gets six zeros in the
  // second pass.
  for (auto* entry = list; entry; entry = entry->ifa_next)
    if (entry->ifa_addr && entry->ifa_addr->sa_family == AF_PACKET)
      memcpy(hardware[entry->ifa_name].data(), reinterpret_cast<sockaddr_ll*>(entry->ifa_addr)->sll_addr, 6);
  for (auto* entry = list; entry; entry = entry->ifa_next)
    if (entry->ifa_addr && entry->ifa_addr->sa_family == AF_INET && entry->ifa_flags & IFF_UP)
      interfaces.push_back({addressOf(entry->ifa_addr), addressOf(entry->ifa_netmask),
                            hardware[entry->ifa_name], (entry->ifa_flags & IFF_LOOPBACK) != 0});
  freeifaddrs(list);
  return interfaces;
}

// Connecting a socket for datagrams sends nothing, but the machine has to choose a way.
std::optional<uint32_t> machinesAddressTowards(uint32_t address) {
  Descriptor file(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0));
  MachinesPlace place({address, 9});
  socklen_t size = sizeof place;
  int yes = 1;
  // Without this permission, connecting to a broadcast address would be refused.
  setsockopt(file, SOL_SOCKET, SO_BROADCAST, &yes, sizeof yes);
  // getsockname overwrites the destination in place with the own address that the machine has
  // chosen.
  if (connect(file, place.generic(), size) != 0 || getsockname(file, place.generic(), &size) != 0)
    return std::nullopt;
  return InternetPlace(place).address;
}

}  // namespace

bool isOwnNetwork() {
  return !ownNetwork().interfaces.empty();
}

std::vector<NetworkInterface> networkInterfaces() {
  return isOwnNetwork() ? ownNetwork().interfaces : machinesInterfaces();
}

std::vector<NetworkInterface> outerInterfaces() {
  auto all = networkInterfaces(), outer = all;
  std::erase_if(outer, [](auto& one) { return one.isLoopback; });
  // Loopback interfaces count only when there are no others, so a computer without a network still
  // has an address to give.
  return outer.empty() ? all : outer;
}

std::optional<uint32_t> ownAddressTowards(uint32_t address) {
  if (!isOwnNetwork()) return machinesAddressTowards(address);
  // Directly attached networks go before routes, and within each the first match in the order of
  // the settings wins. Without a match there is no way, which InternetSocket reports as
  // WSAENETUNREACH.
  for (const auto& interface : ownNetwork().interfaces)
    if (interface.reaches(address)) return interface.address;
  for (const auto& route : ownNetwork().routes)
    if (route.network.reaches(address)) return route.ownAddress;
  return std::nullopt;
}

/// Devices are played on the machine's loopback network, which tells the sender at once when there is no such socket.
static bool isPlayed(uint32_t address) {
  constexpr uint32_t kLoopback = 127;
  if (address >> 24 != kLoopback || !ownAddressTowards(address)) return false;
  const Descriptor file(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
  MachinesPlace place({address, kAlivePort});
  char answer;
  // Sends an empty datagram and looks for the echo of a refusal. If no socket is bound there, recv
  // fails with ECONNREFUSED; EAGAIN means that nobody complained, so somebody has the port.
  return connect(file, place.generic(), sizeof place) == 0 && send(file, "", 0, 0) == 0 &&
         recv(file, &answer, 1, 0) < 0 && errno == EAGAIN;
}

bool isAlive(uint32_t address) {
  const auto& [interfaces, routes, alive] = ownNetwork();
  // The list from the settings is looked at first, so an address named there costs no datagram.
  return std::count(alive.begin(), alive.end(), address) || isPlayed(address) ||
         std::any_of(interfaces.begin(), interfaces.end(), [&](auto& own) { return own.address == address; });
}

std::optional<uint32_t> addressIn(const std::string& text) {
  in_addr address;
  // The machine's own reading stops at a blank.
  if (text.find_first_not_of("0123456789abcdefABCDEFxX.") != text.npos || !inet_aton(text.c_str(), &address))
    return std::nullopt;
  // inet_aton also takes hexadecimal and shortened forms: "0x7F.1" is 127.0.0.1.
  return ntohl(address.s_addr);
}

std::string textOfAddress(uint32_t address) {
  std::string text;
  for (int shift = 24; shift >= 0; shift -= 8) text += std::to_string(address >> shift & 255) + '.';
  text.pop_back();
  return text;
}

}  // namespace platform
