/*
 * Words a network failure as, for example, "WINSOCK(10061) " and the system's message.
 */
#include "transports/ip/WinSockException.h"

namespace kiv {

std::string WinSockException::description() const {
  return "WINSOCK(" + std::to_string(getCode()) + ") " + getSystemMessage(getCode());
}

}  // namespace kiv
