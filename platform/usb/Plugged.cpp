#include "platform/usb/Plugged.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <set>

#include "platform/laws/Immortal.h"
#include "platform/laws/Root.h"

namespace platform {
namespace {

struct Folder {
  const std::string path = runPath("usb/");
  const Descriptor file{open(path.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC)};
};

// A device program that has been stopped answers nothing: then its device is not there.
constexpr timeval kPatience{2, 0};
constexpr size_t kMostInterfaces = 100;

Descriptor connectTo(const std::string& name) {
  sockaddr_un address = busAddress(name);
  Descriptor connection(socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0));
  for (int limit : {SO_RCVTIMEO, SO_SNDTIMEO})
    setsockopt(connection, SOL_SOCKET, limit, &kPatience, sizeof kPatience);
  if (connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0) return connection;
  if (errno == ECONNREFUSED) unlink(address.sun_path);  // its program has ended
  return Descriptor();
}

// The answer's bytes; nothing when there is no answer, or one that refuses.
std::optional<std::string> ask(int connection, BusRequest what, std::string_view bytes = {}) {
  BusFrame frame{0, what, 0, static_cast<uint32_t>(bytes.size())};
  std::string request(reinterpret_cast<char*>(&frame), sizeof frame);
  request += bytes;
  send(connection, request.data(), request.size(), MSG_NOSIGNAL);
  auto receive = [&](void* to, size_t size) {
    return size == 0 || recv(connection, to, size, MSG_WAITALL) == static_cast<ssize_t>(size);
  };
  if (!receive(&frame, sizeof frame) || frame.what || frame.size > kMostInterfaces * sizeof(BusEntry))
    return std::nullopt;
  std::string answer(frame.size, '\0');
  return receive(answer.data(), answer.size()) ? std::optional(answer) : std::nullopt;
}

std::set<std::string> names() {
  std::set<std::string> names;
  std::error_code error;
  std::filesystem::directory_iterator entry(immortal<Folder>().path, error), end;
  for (; !error && entry != end; entry.increment(error)) {
    std::string name = entry->path().filename();
    if (!name.starts_with('.')) names.insert(name);
  }
  return names;
}

}  // namespace

// Paths of sockets are short. So they lead through the opened folder, wherever the computer lies.
sockaddr_un busAddress(const std::string& name) {
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = ""};
  int folder = immortal<Folder>().file;
  snprintf(address.sun_path, sizeof address.sun_path, "/proc/self/fd/%d/%s", folder, name.c_str());
  return address;
}

std::vector<std::vector<BusEntry>> pluggedDevices() {
  std::vector<std::vector<BusEntry>> devices;
  for (auto& name : names()) {
    auto answer = ask(connectTo(name), kBusList);
    if (!answer) continue;
    auto& entries = devices.emplace_back(answer->size() / sizeof(BusEntry));
    answer->copy(reinterpret_cast<char*>(entries.data()), entries.size() * sizeof(BusEntry));
    for (BusEntry& entry : entries)
      entry.path[sizeof entry.path - 1] = entry.instanceId[sizeof entry.instanceId - 1] = 0;
  }
  return devices;
}

Descriptor connectToDevice(std::string_view path) {
  for (auto& name : names()) {
    Descriptor connection = connectTo(name);
    if (connection && ask(connection, kBusOpen, path)) return connection;
  }
  return Descriptor();
}

}  // namespace platform
