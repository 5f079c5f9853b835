#include "platform/computer/Crowd.h"

#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <system_error>
#include <vector>

#include "platform/sockets/Conversation.h"

namespace platform {

void allowFewFiles(uint32_t process, uint32_t count) {
  const rlimit few{count, count};
  if (prlimit(static_cast<pid_t>(process), RLIMIT_NOFILE, &few, nullptr) != 0)
    throw std::system_error(errno, std::generic_category(), "prlimit");
}

void crowdAround(const std::string& name, std::string_view word) {
  const SocketFolder folder("");
  std::vector<Conversation> all;
  for (int i = 0; i < 400; ++i) {
    Descriptor socket = folder.connect(name, SOCK_STREAM);
    if (!socket && errno == EPROTOTYPE) socket = folder.connect(name, SOCK_SEQPACKET);
    all.emplace_back(std::move(socket));
    if (!word.empty()) all.back().send(word);
  }
  puts("there");
  for (;;) pause();
}

}  // namespace platform
