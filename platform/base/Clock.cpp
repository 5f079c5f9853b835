#include "platform/base/Clock.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <algorithm>
#include <ctime>

#include "platform/base/ClockPage.h"
#include "platform/base/Descriptor.h"
#include "platform/base/Root.h"
#include "platform/base/SharedPage.h"
#include "platform/include/sysinfoapi.h"

namespace platform {
namespace {

using std::chrono::nanoseconds;
using namespace std::chrono_literals;

// Everybody can put files into run/, but only who may do anything here anyway can set the clock.
const ClockPage* findPage() {
  Descriptor file(open((root() + "/run/clock").c_str(), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC));
  struct stat page, folder;
  if (!file || fstat(file, &page) || stat(root().c_str(), &folder)) return nullptr;
  bool trusted = page.st_uid == 0 || page.st_uid == folder.st_uid || page.st_uid == geteuid();
  if (!trusted || page.st_size < off_t{sizeof(ClockPage)}) return nullptr;
  return sharePage<const ClockPage>(file).release();
}

const ClockPage* page() {
  static const ClockPage* const found = findPage();
  return found;
}

nanoseconds read(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return std::chrono::seconds(time.tv_sec) + nanoseconds(time.tv_nsec);
}

nanoseconds ahead(nanoseconds real) {
  return page() ? nanoseconds(page()->setting().ahead(real.count())) : 0ns;
}

nanoseconds computerTime() {
  nanoseconds real = realTime();
  return real + ahead(real);
}

}  // namespace

nanoseconds realTime() {
  return read(CLOCK_BOOTTIME);
}

uint64_t clockMilliseconds() {
  return static_cast<uint64_t>(std::chrono::floor<std::chrono::milliseconds>(computerTime()).count());
}

// A clock that has been set is calculated, and may stand a little before its last answer, or before the computer's
// start: who does not want to wait at all would wait for that.
Deadline::Deadline(DWORD milliseconds)
    : end_(milliseconds == INFINITE ? nanoseconds::max()
           : milliseconds == 0      ? nanoseconds::min()
                                    : computerTime() + std::chrono::milliseconds(milliseconds)) {}

bool Deadline::passed() const {
  return end_ != nanoseconds::max() && computerTime() >= end_;
}

nanoseconds Deadline::nextLook() const {
  if (end_ == nanoseconds::max()) return end_;
  const nanoseconds now = computerTime(), left = now < end_ ? end_ - now : 0ns;
  if (!page()) return left;
  double speed = 1 + page()->setting().gain;
  return speed > 0 && left < 5ms * speed ? nanoseconds(static_cast<int64_t>(left.count() / speed) + 1) : 5ms;
}

}  // namespace platform

DWORD WINAPI GetTickCount() {
  return static_cast<DWORD>(platform::clockMilliseconds());
}

namespace {

void tellTime(LPSYSTEMTIME time, tm* (*split)(const time_t*, tm*)) {
  using namespace std::chrono;
  auto now = floor<milliseconds>(platform::read(CLOCK_REALTIME) + platform::ahead(platform::realTime()));
  time_t seconds = floor<std::chrono::seconds>(now).count();
  tm parts;
  split(&seconds, &parts);
  *time = {static_cast<WORD>(parts.tm_year + 1900), static_cast<WORD>(parts.tm_mon + 1),
           static_cast<WORD>(parts.tm_wday),        static_cast<WORD>(parts.tm_mday),
           static_cast<WORD>(parts.tm_hour),        static_cast<WORD>(parts.tm_min),
           static_cast<WORD>(parts.tm_sec),         static_cast<WORD>(now.count() % 1000)};
}

}  // namespace

void WINAPI GetLocalTime(LPSYSTEMTIME time) {
  tellTime(time, localtime_r);
}

void WINAPI GetSystemTime(LPSYSTEMTIME time) {
  tellTime(time, gmtime_r);
}
