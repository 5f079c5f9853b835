#include "platform/devices/usb/UsbListener.h"

#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <ctime>
#include <system_error>

#include "platform/devices/usb/UsbProgram.h"

namespace platform {
namespace {

// Sorts by the time of plugging.
std::string newName() {
  timespec now;
  clock_gettime(CLOCK_BOOTTIME, &now);
  char name[64];
  snprintf(name, sizeof name, "%010lld.%09ld-%d", static_cast<long long>(now.tv_sec), now.tv_nsec, getpid());
  return name;
}

}  // namespace

std::shared_ptr<UsbListener> UsbListener::make(const std::shared_ptr<UsbState>& device) {
  std::string name = newName();
  Descriptor socket = busFolder().listen(name, SOCK_STREAM | SOCK_NONBLOCK);
  if (!socket) throw std::system_error(errno, std::generic_category(), "plugging in a USB device");
  std::shared_ptr<UsbListener> listener(new UsbListener(std::move(socket), name, device));
  watch(listener);
  return listener;
}

UsbListener::~UsbListener() {
  unlink((busFolder().path + name_).c_str());
}

void UsbListener::ready() {
  auto device = device_.lock();
  if (!device) return;
  std::scoped_lock lock(device->lock);
  if (device->listener.get() != this) return;
  for (;;) {
    Descriptor connection(accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC));
    if (!connection) return;
    auto program = std::make_shared<UsbProgram>(std::move(connection), device);
    device->programs.insert(program);
    watch(program);
  }
}

}  // namespace platform
