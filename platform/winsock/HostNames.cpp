/*
 * Translates between host names and IPv4 addresses. The computer's own name and addresses are
 * answered from its interfaces; others go to the machine's resolver, unless the computer has a
 * network of its own.
 */
#include "platform/winsock/HostNames.h"

#include <netdb.h>

#include <algorithm>

#include "platform/text/CodePage.h"
#include "platform/text/ComputerName.h"
#include "platform/winsock/MachinesPlace.h"
#include "platform/winsock/Network.h"

namespace platform {

static std::vector<uint32_t> askMachine(const std::string& name) {
  addrinfo wanted{}, *list;
  wanted.ai_family = AF_INET;
  // Without a socket type, getaddrinfo would list the same address once for each type.
  wanted.ai_socktype = SOCK_STREAM;
  if (getaddrinfo(toUtf8(name).c_str(), nullptr, &wanted, &list) != 0) return {};
  std::vector<uint32_t> addresses;
  for (auto* entry = list; entry; entry = entry->ai_next)
    addresses.push_back(ntohl(reinterpret_cast<sockaddr_in*>(entry->ai_addr)->sin_addr.s_addr));
  freeaddrinfo(list);
  return addresses;
}

std::vector<uint32_t> addressesOfHost(const std::string& name) {
  // An address written as text stands for itself and needs no lookup.
  if (auto address = addressIn(name)) return {*address};
  if (foldCase(name) != foldCase(computerName()))
    return isOwnNetwork() ? std::vector<uint32_t>() : askMachine(name);
  std::vector<uint32_t> addresses;
  for (const auto& interface : outerInterfaces()) addresses.push_back(interface.address);
  return addresses;
}

std::string hostAt(uint32_t address) {
  auto own = networkInterfaces();
  if (std::any_of(own.begin(), own.end(), [&](auto& one) { return one.address == address; }))
    return computerName();
  MachinesPlace place({address, 0});
  char name[NI_MAXHOST];
  // NI_NAMEREQD makes the call fail for an address without a name, instead of returning its digits
  // as one.
  bool isKnown = !isOwnNetwork() &&
                 getnameinfo(place.generic(), sizeof place, name, sizeof name, nullptr, 0, NI_NAMEREQD) == 0;
  return isKnown ? fromUtf8(name) : "";
}

}  // namespace platform
