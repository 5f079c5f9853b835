#include "transports/ip/PingCommand.h"

#include "framework/base/Handle.h"
#include "transports/ip/IpAddress.h"

namespace kiv {

// What the program answers does not tell much, but without an echo it stays for eight seconds.
bool PingCommand::run(DWORD address) const {
  constexpr DWORD kPatience = 3000;
  std::string command = "ping -w 8000 -n 1 " + formatIpAddress(address);
  STARTUPINFOA start = {};
  PROCESS_INFORMATION started = {};
  if (!CreateProcessA(nullptr, command.data(), nullptr, nullptr, FALSE, DETACHED_PROCESS, nullptr, nullptr,
                      &start, &started))
    return false;
  Handle process(started.hProcess), thread(started.hThread);
  return WaitForSingleObject(process.get(), kPatience) == WAIT_OBJECT_0;
}

}  // namespace kiv
