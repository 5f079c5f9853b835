#include "platform/com/ClassSocket.h"

#include <sys/socket.h>

#include "platform/base/Root.h"
#include "platform/com/ClassNames.h"
#include "platform/com/Rights.h"

namespace platform {
namespace {

constexpr std::chrono::seconds kPatience(30);

std::string nameFor(REFCLSID clsid, uid_t user) {
  return textOf(clsid) + "." + std::to_string(user);
}

}  // namespace

Descriptor listenForClass(REFCLSID clsid) {
  bool isForAll = isAdministrator() || !hasUsers();
  return SocketFolder(runPath("com/"))
      .listen(isForAll ? textOf(clsid) : nameFor(clsid, geteuid()), SOCK_SEQPACKET);
}

Descriptor connectToClass(const std::string& computer, REFCLSID clsid) {
  SocketFolder folder(computer + "/run/com/");
  Descriptor socket = folder.connect(textOf(clsid), SOCK_SEQPACKET, kPatience);
  if (socket && (!hasUsers() || isAdministrator(userBehind(socket), computer))) return socket;
  socket = folder.connect(nameFor(clsid, geteuid()), SOCK_SEQPACKET, kPatience);
  return socket && userBehind(socket) == geteuid() ? std::move(socket) : Descriptor();
}

}  // namespace platform
