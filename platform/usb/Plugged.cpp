#include "platform/usb/Plugged.h"

#include <fcntl.h>
#include <strings.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <mutex>
#include <optional>
#include <set>

#include "platform/base/Immortal.h"

namespace platform {
namespace {

struct Folder : SocketFolder {
  Folder() : SocketFolder("usb/") {}
};

constexpr size_t kMostInterfaces = 100;

Descriptor connectTo(const std::string& name) {
  Descriptor connection = busFolder().connect(name, SOCK_STREAM, kBusPatience);
  constexpr timeval kPatience{kBusPatience.count(), 0};
  if (connection)
    setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &kPatience, sizeof kPatience);
  else if (errno == ECONNREFUSED)
    unlink((busFolder().path + name).c_str());  // its program has ended
  return connection;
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

// Null when it does not answer.
std::shared_ptr<const PluggedDevice> meet(const std::string& name) {
  auto answer = ask(connectTo(name), kBusList);
  if (!answer) return nullptr;
  auto device = std::make_shared<PluggedDevice>(name);
  auto& interfaces = device->interfaces;
  interfaces.resize(answer->size() / sizeof(BusEntry));
  answer->copy(reinterpret_cast<char*>(interfaces.data()), interfaces.size() * sizeof(BusEntry));
  for (BusEntry& entry : interfaces)
    entry.path[sizeof entry.path - 1] = entry.instanceId[sizeof entry.instanceId - 1] = 0;
  return device;
}

std::set<std::string> names() {
  const std::vector<std::string> names = busFolder().names();
  return {names.begin(), names.end()};
}

// Plugged in again, a device has another name. So each is asked once, and who looks for one does not wait for
// another that hangs.
struct Known {
  std::mutex mutex;  // guards devices, and is not held while they are asked
  PluggedDevices devices;
};

PluggedDevices known() {
  auto& known = immortal<Known>();
  std::scoped_lock lock(known.mutex);
  return known.devices;
}

PluggedDevices lookAround() {
  PluggedDevices before = known(), now;
  for (auto& name : names()) {
    auto found = std::ranges::find(before, name, [](auto& device) { return device->name; });
    if (auto device = found == before.end() ? meet(name) : *found) now.push_back(device);
  }
  auto& known = immortal<Known>();
  std::scoped_lock lock(known.mutex);
  return known.devices = now;
}

bool mayHave(const PluggedDevice& device, std::string_view path) {
  return std::ranges::any_of(device.interfaces, [&](const BusEntry& entry) {
    return strncasecmp(entry.path, path.data(), std::min(strlen(entry.path), path.size())) == 0;
  });
}

}  // namespace

const SocketFolder& busFolder() {
  return immortal<Folder>();
}

PluggedDevices pluggedDevices() {
  PluggedDevices devices = lookAround();
  std::erase_if(devices, [](auto& device) { return !connectTo(device->name); });
  return devices;
}

Descriptor connectToDevice(std::string_view path) {
  PluggedDevices tried;
  for (auto look : {known, lookAround}) {
    PluggedDevices devices = look();
    for (auto& device : devices) {
      if (std::ranges::count(tried, device) || !mayHave(*device, path)) continue;
      Descriptor connection = connectTo(device->name);
      if (connection && ask(connection, kBusOpen, path)) return connection;
    }
    tried = devices;
  }
  return Descriptor();
}

}  // namespace platform
