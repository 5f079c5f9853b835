/*
 * Makes and finds the sockets of class servers. The name carries the bare class for everybody's
 * servers, and the user's number as well for a user's own.
 */
#include "platform/com/ClassSocket.h"

#include <sys/socket.h>

#include "platform/base/Root.h"
#include "platform/com/ClassNames.h"
#include "platform/com/Rights.h"

namespace platform {
namespace {

constexpr char kFolder[] = "com/";
constexpr std::chrono::seconds kPatience(30);

std::string nameFor(REFCLSID clsid, uid_t user) {
  return textOf(clsid) + "." + std::to_string(user);
}

}  // namespace

Descriptor listenForClass(REFCLSID clsid) {
  bool isForAll = isAdministrator() || !hasUsers();
  return SocketFolder(kFolder).listen(isForAll ? textOf(clsid) : nameFor(clsid, geteuid()), SOCK_SEQPACKET);
}

Descriptor connectToClass(const std::string& computer, REFCLSID clsid) {
  const SocketFolder folder(kFolder, computer);
  // Without accounts an owner proves nothing, so any server will do.
  const auto connect = hasUsers() ? &SocketFolder::connect : &SocketFolder::connectToAnybody;
  Descriptor socket = (folder.*connect)(textOf(clsid), SOCK_SEQPACKET, kPatience);
  // The shared server comes first, the user's own second.
  return socket ? std::move(socket) : folder.connect(nameFor(clsid, geteuid()), SOCK_SEQPACKET, kPatience);
}

}  // namespace platform
