#include "framework/base/OsVersion.h"

#include "framework/base/Exception.h"

namespace kiv {
namespace {

// A number is its place in the table, from 1.
struct Numbered {
  DWORD platform;  // 0: any
  DWORD major;
  DWORD minor;
};
constexpr Numbered kNumbered[] = {{VER_PLATFORM_WIN32_WINDOWS, 4, 0},
                                  {0, 4, 10},
                                  {0, 4, 90},
                                  {VER_PLATFORM_WIN32_NT, 4, 0},
                                  {0, 5, 0},
                                  {0, 5, 1},
                                  {0, 5, 2}};

}  // namespace

const OsVersion& OsVersion::getInstance() {
  static const OsVersion version;
  return version;
}

OsVersion::OsVersion() {
  record_.dwOSVersionInfoSize = sizeof(OSVERSIONINFOA);
  if (!GetVersionExA(&record_)) throwLastError("OsVersion::OsVersion(): GetVersionEx failed");
  if (!isWin2000OrLater()) return;
  record_.dwOSVersionInfoSize = sizeof(OSVERSIONINFOEXA);
  if (!GetVersionExA(&record_))
    throwLastError("OsVersion::OsVersion(): GetVersionEx failed with OSVERSIONINFOEX");
}

bool OsVersion::isWinXPOrLater() const {
  return isNT() && (getMajorVersion() > 5 || (getMajorVersion() == 5 && getMinorVersion() >= 1));
}

int OsVersion::getVersion() const {
  int number = 0;
  for (const Numbered& known : kNumbered) {
    ++number;
    if ((known.platform == 0 || known.platform == record_.dwPlatformId) && known.major == getMajorVersion() &&
        known.minor == getMinorVersion())
      return number;
  }
  return 0;
}

}  // namespace kiv
