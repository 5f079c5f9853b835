#include "platform/computer/FailingDisk.h"

#include <fcntl.h>
#include <sys/ioctl.h>
#include <sys/mount.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <fstream>
#include <system_error>

#include "platform/base/Descriptor.h"

namespace platform {
namespace {

// File systems have this for their own tests. "At once" is without writing anything more.
constexpr unsigned long kSwitchOff = _IOR('X', 125, uint32_t);
constexpr uint32_t kAtOnce = 2;

bool run(const std::string& command) {
  return std::system(("PATH=$PATH:/usr/sbin:/sbin; exec >/dev/null 2>&1; " + command).c_str()) == 0;
}

}  // namespace

FailingDisk::FailingDisk(std::filesystem::path folder)
    : folder_(std::move(folder)), image_(folder_.string() + ".disk") {
  create_directories(folder_);
  std::ofstream(image_).close();
  resize_file(image_, 16 << 20);
  isThere_ = geteuid() == 0 && run("mkfs.ext4 -F '" + image_.string() + "'") && mount();
}

FailingDisk::~FailingDisk() {
  if (isThere_) umount2(folder_.c_str(), MNT_DETACH);
}

// Without that option this file system would know better.
bool FailingDisk::mount() {
  return run("mount -o loop,noauto_da_alloc '" + image_.string() + "' '" + folder_.string() + "'");
}

void FailingDisk::cutPower() {
  {
    // Somebody else writes, too, and so all names get there.
    const Descriptor other(open((folder_ / "other").c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600));
    isThere_ = write(other, "x", 1) == 1 && fsync(other) == 0 && ioctl(other, kSwitchOff, &kAtOnce) == 0;
  }
  if (!isThere_ || umount2(folder_.c_str(), 0) != 0 || !(isThere_ = mount()))
    throw std::system_error(errno, std::generic_category(), folder_);
}

}  // namespace platform
