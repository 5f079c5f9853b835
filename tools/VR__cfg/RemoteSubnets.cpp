/*
 * Translates between the list of networks that the GUI edits and the text of the transport's
 * discovery defaults. Reading drops the masks; writing works out a mask for every address anew,
 * from the local interface that routes to it or else from the address class, so a mask that
 * somebody saved does not survive a round trip.
 */
#include "tools/VR__cfg/RemoteSubnets.h"

#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/ip/IpAddress.h"
#include "transports/ip/IpLibrary.h"
#include "transports/ip/LocalHost.h"
#include "transports/ip/UdpSocket.h"

namespace kiv {
namespace {

/// Which of this computer's addresses sends to that one.
bool findRoutingInterface(DWORD address, WORD& index) {
  const UdpSocket socket;
  SocketAddress remote(address, 0), local;
  char answer[1024] = {};
  DWORD size;
  if (IpLibrary::getInstance().WSAIoctl(socket.getHandle(), SIO_ROUTING_INTERFACE_QUERY, remote.getRecord(),
                                        remote.size(), answer, sizeof answer, &size, nullptr, nullptr) != 0)
    return false;
  memcpy(local.getRecord(), answer, local.size());
  DWORD own;
  // On success the index stays at the matching address, and guessNetmask() uses it to ask for the
  // mask of the same entry.
  for (index = 0; LocalHost().getAddress(index, own); ++index)
    if (own == local.getAddress()) return true;
  return false;
}

/// Nobody is asked for the mask. The networks of one site usually have the same.
DWORD guessNetmask(DWORD address) {
  WORD index;
  DWORD mask;
  return findRoutingInterface(address, index) && LocalHost().getNetmask(index, mask)
             ? mask
             : classfulNetmask(address);
}

}  // namespace

std::vector<GuiSubnet> listRemoteSubnets(const std::string& discoveryDefaults) {
  std::string list;
  getStringProperty(discoveryDefaults, property::kRemoteSubnets, list);
  std::vector<GuiSubnet> subnets;
  // An entry counts only up to its semicolon; text behind the last one is ignored.
  for (size_t begin = 0, end; (end = list.find(';', begin)) != list.npos; begin = end + 1) {
    const std::string address = list.substr(begin, list.find_first_of(":;", begin) - begin);
    // One byte must remain for the final zero.
    if (address.size() < sizeof(GuiSubnet::address)) setField(subnets.emplace_back().address, address);
  }
  return subnets;
}

std::string makeDiscoveryDefaults(const GuiSubnet* subnets, LONG count) {
  std::string list, defaults;
  for (LONG i = 0; i < count; ++i) {
    const std::string address = getField(subnets[i].address);
    list += address + ':' + formatIpAddress(guessNetmask(parseIpAddress(address))) + ';';
  }
  setWriteableLongProperty(defaults, property::kLocalSubnet, 1);
  setWriteableStringProperty(defaults, property::kRemoteSubnets, list);
  return defaults;
}

}  // namespace kiv
