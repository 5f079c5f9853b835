#include "platform/threads/Stopped.h"

#include <fstream>
#include <iterator>
#include <string>

namespace platform {

bool isStopped(pid_t process) {
  // 4711 (name, which may have anything in it) T 1 ...
  std::ifstream file("/proc/" + std::to_string(process) + "/stat");
  const std::string status(std::istreambuf_iterator<char>(file), {});
  const size_t name = status.rfind(") ");
  const char state = name == status.npos ? '\0' : status[name + 2];
  return state == 'T' || state == 't';
}

}  // namespace platform
