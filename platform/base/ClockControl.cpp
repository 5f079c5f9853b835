#include "platform/base/ClockControl.h"

#include <fcntl.h>
#include <sys/file.h>

#include <system_error>

#include "platform/base/ClockPage.h"
#include "platform/base/Descriptor.h"
#include "platform/base/Root.h"
#include "platform/base/SharedPage.h"

namespace platform {
namespace {

[[noreturn]] void refuse(const std::string& path) {
  throw std::system_error(errno, std::generic_category(), path);
}

// The change starts from where the clock is now.
template <class Change>
void changeClock(const std::string& root, Change change) {
  makeComputer(root);
  std::string path = root + "/run/clock";
  Descriptor file(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644));
  if (!file || flock(file, LOCK_EX) || ftruncate(file, sizeof(ClockPage))) refuse(path);
  auto page = sharePage<ClockPage>(file);
  if (!page) refuse(path);
  auto setting = page->setting();
  int64_t now = realTime().count();
  setting.offset = setting.ahead(now);
  setting.since = now;
  change(setting);
  page->set(setting);
}

}  // namespace

void jumpClock(const std::string& root, std::chrono::milliseconds by) {
  changeClock(root, [&](auto& setting) { setting.offset += std::chrono::nanoseconds(by).count(); });
}

void setClockSpeed(const std::string& root, double speed) {
  changeClock(root, [&](auto& setting) { setting.gain = speed - 1; });
}

}  // namespace platform
