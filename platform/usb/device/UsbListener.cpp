/*
 * Offers a plugged device as a listening Unix socket in the bus folder and makes a UsbProgram of
 * each connection to it. The listener holds the device only weakly, and it works on the device's
 * programs under the device's lock.
 */
#include "platform/usb/device/UsbListener.h"

#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <ctime>
#include <system_error>

#include "platform/usb/device/UsbProgram.h"

namespace platform {
namespace {

// Sorts by the time of plugging.
std::string newName() {
  timespec now;
  clock_gettime(CLOCK_BOOTTIME, &now);
  char name[64];
  // Zero padding makes the order of the texts that of the times: 75 s and 5000 ns in process 42
  // give "0000000075.000005000-42".
  snprintf(name, sizeof name, "%010lld.%09ld-%d", static_cast<long long>(now.tv_sec), now.tv_nsec, getpid());
  return name;
}

}  // namespace

// Whoever finds the name can connect: until then the socket has another, which nobody looks at.
std::shared_ptr<UsbListener> UsbListener::make(const std::shared_ptr<UsbState>& device) {
  std::string name = newName();
  sockaddr_un draft = busAddress('.' + name), final = busAddress(name);
  Descriptor socket(::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
  constexpr mode_t kForEveryone = 0666;
  // bind applies the umask, so the rights are set separately; connecting needs the right to write.
  if (bind(socket, reinterpret_cast<sockaddr*>(&draft), sizeof draft) != 0 ||
      chmod(draft.sun_path, kForEveryone) != 0 || listen(socket, SOMAXCONN) != 0)
    throw std::system_error(errno, std::generic_category(), "plugging in a USB device");
  std::shared_ptr<UsbListener> listener(new UsbListener(std::move(socket), name, device));
  watch(listener);
  // The rename is atomic and comes last, so whoever sees the final name finds a socket that
  // already listens.
  rename(draft.sun_path, final.sun_path);
  return listener;
}

UsbListener::~UsbListener() {
  unlink(busAddress(name_).sun_path);
}

void UsbListener::ready() {
  auto device = device_.lock();
  if (!device) return;
  std::scoped_lock lock(device->lock);
  // A listener that the device has replaced takes no more connections.
  if (device->listener.get() != this) return;
  for (;;) {
    // The listening socket does not block, so this loop ends when the queue is empty instead of
    // waiting with the lock held.
    Descriptor connection(accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC));
    if (!connection) return;
    auto program = std::make_shared<UsbProgram>(std::move(connection), device);
    device->programs.insert(program);
    watch(program);
  }
}

}  // namespace platform
