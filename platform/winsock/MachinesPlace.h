#pragma once
// For the machine's side alone: its headers and winsock2.h do not go together.

#include <netinet/in.h>

#include "platform/winsock/InternetPlace.h"

namespace platform {

/// A place as the machine's calls take it.
struct MachinesPlace : sockaddr_in {
  explicit MachinesPlace(InternetPlace place = {}) : sockaddr_in{} {
    sin_family = AF_INET;
    sin_port = htons(place.port);
    sin_addr.s_addr = htonl(place.address);
  }
  operator InternetPlace() const { return {ntohl(sin_addr.s_addr), ntohs(sin_port)}; }

  sockaddr* generic() { return reinterpret_cast<sockaddr*>(this); }
  const sockaddr* generic() const { return reinterpret_cast<const sockaddr*>(this); }
};

}  // namespace platform
