#include "platform/computer/Squatter.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "platform/base/Root.h"

namespace platform {
namespace {

/// In the working folder, for addresses of sockets are short. Calls wait there for good.
void listenInSilence(const std::string& name) {
  sockaddr_un address{AF_UNIX, {}};
  name.copy(address.sun_path, sizeof address.sun_path - 1);
  const int silent = socket(AF_UNIX, SOCK_STREAM, 0);
  if (bind(silent, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0) listen(silent, 0);
  chmod(name.c_str(), 0666);
}

void lay(const std::string& obstacle, const std::string& name, const std::string& silentSocket) {
  std::error_code isTaken;
  if (obstacle == "socket") listenInSilence(name);
  if (obstacle == "link") std::filesystem::create_symlink(silentSocket, name, isTaken);
  if (obstacle == "pipe") mkfifo(name.c_str(), 0666);
  if (obstacle == "file" && !std::filesystem::exists(name)) std::ofstream{name};
  if (obstacle == "folder") std::filesystem::create_directories(name + "/x", isTaken);
}

}  // namespace

void squat(const std::string& obstacle, const std::vector<std::string>& names) {
  const std::filesystem::path run = root() + "/run";
  std::filesystem::current_path(run);
  listenInSilence("silent");
  for (const std::string& name : names) {
    const std::filesystem::path place = run / name;
    std::filesystem::current_path(place.parent_path());
    lay(obstacle, place.filename(), run / "silent");
  }
  puts("there");
  for (;;) pause();
}

void keepReading(const std::string& file, int count) {
  const int opened = open((root() + '/' + file).c_str(), O_RDONLY);
  puts("waits");
  struct flock bytes {};
  bytes.l_type = F_RDLCK;
  bytes.l_len = count;
  if (fcntl(opened, F_SETLKW, &bytes) == 0) puts("there");
  for (;;) pause();
}

}  // namespace platform
