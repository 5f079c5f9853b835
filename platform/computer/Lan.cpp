#include "platform/computer/Lan.h"

#include <net/if.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstring>
#include <fstream>
#include <string>

#include "platform/base/Descriptor.h"
#include "platform/winsock/MachinesPlace.h"

namespace platform {
namespace {

bool write(const char* file, const std::string& text) {
  return static_cast<bool>(std::ofstream(file) << text << std::flush);
}

/// The user stays who he is.
std::string asBefore(unsigned id) {
  return std::to_string(id) + ' ' + std::to_string(id) + " 1";
}

struct Request : ifreq {
  explicit Request(const char* interface) : ifreq{} { strcpy(ifr_name, interface); }
  Request(const char* interface, uint32_t address) : Request(interface) {
    MachinesPlace place({address, 0});
    memcpy(&ifr_addr, place.generic(), sizeof ifr_addr);
  }
};

}  // namespace

bool enterLan() {
  const std::string user = asBefore(geteuid()), group = asBefore(getegid());
  if (unshare(CLONE_NEWUSER | CLONE_NEWNET) != 0 || !write("/proc/self/setgroups", "deny") ||
      !write("/proc/self/uid_map", user) || !write("/proc/self/gid_map", group))
    return false;
  Descriptor file(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0));
  Request loopback("lo"), address("lo:1", 0xC0A8010A), mask("lo:1", 0xFFFFFF00),
      broadcast("lo:1", 0xC0A801FF);
  loopback.ifr_flags = IFF_UP | IFF_LOOPBACK | IFF_RUNNING;
  return ioctl(file, SIOCSIFFLAGS, &loopback) == 0 && ioctl(file, SIOCSIFADDR, &address) == 0 &&
         ioctl(file, SIOCSIFNETMASK, &mask) == 0 && ioctl(file, SIOCSIFBRDADDR, &broadcast) == 0;
}

}  // namespace platform
