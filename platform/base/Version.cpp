/*
 * Answers version queries from the computer's settings, not from the host system. A table supplies
 * the numbers for the names it knows, and other names are read as major and minor number. The
 * settings are asked for on each call. Page size and processor count, in contrast, come from the
 * host through sysconf.
 */
#include <unistd.h>

#include <charconv>
#include <cstdio>

#include "platform/base/LastError.h"
#include "platform/base/Root.h"
#include "platform/include/sysinfoapi.h"

using namespace platform;

namespace {

struct System {
  std::string_view name;  // as computer.conf says it
  DWORD platform, major, minor, build;
};
constexpr System kSystems[] = {
    {"95", VER_PLATFORM_WIN32_WINDOWS, 4, 0, 950},   {"98", VER_PLATFORM_WIN32_WINDOWS, 4, 10, 1998},
    {"me", VER_PLATFORM_WIN32_WINDOWS, 4, 90, 3000}, {"4.0", VER_PLATFORM_WIN32_NT, 4, 0, 1381},
    {"5.0", VER_PLATFORM_WIN32_NT, 5, 0, 2195},      {"5.1", VER_PLATFORM_WIN32_NT, 5, 1, 2600},
    {"5.2", VER_PLATFORM_WIN32_NT, 5, 2, 3790},
};

// Stops at the first character that is no digit, so "6.1" gives 6. Text without a leading number
// leaves the 0.
int numberIn(std::string_view text) {
  int number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

// A version that is not in the table is a later member of the NT family.
System thisSystem() {
  std::string name = computerSetting("version", "5.1");
  for (const System& system : kSystems)
    if (system.name == name) return system;
  // "6.1" becomes major 6, minor 1 and build 0; a name without a dot, such as "7", gets minor 0.
  auto dot = name.find('.');
  DWORD minor = dot == name.npos ? 0 : numberIn(std::string_view(name).substr(dot + 1));
  return {{}, VER_PLATFORM_WIN32_NT, static_cast<DWORD>(numberIn(name)), minor, 0};
}

}  // namespace

BOOL WINAPI GetVersionExA(LPOSVERSIONINFOA version) {
  if (!version) return fail(ERROR_INVALID_PARAMETER);
  System system = thisSystem();
  bool nt = system.platform == VER_PLATFORM_WIN32_NT,
       extended = version->dwOSVersionInfoSize == sizeof(OSVERSIONINFOEXA);
  // The extended structure is accepted for the NT family only. A refused call has written nothing
  // yet.
  if (version->dwOSVersionInfoSize != sizeof(OSVERSIONINFOA) && !(nt && extended))
    return fail(ERROR_INSUFFICIENT_BUFFER);

  // The older family repeats its version in the upper half of the build number.
  DWORD build = nt ? system.build : system.major << 24 | system.minor << 16 | system.build;
  int servicePack = nt ? numberIn(computerSetting("servicepack", "2")) : 0;
  *version = {version->dwOSVersionInfoSize, system.major, system.minor, build, system.platform, {}};
  // The assignment above has emptied the text, and service pack 0 leaves it so.
  if (servicePack)
    snprintf(version->szCSDVersion, sizeof(version->szCSDVersion), "Service Pack %d", servicePack);
  if (extended) {
    constexpr BYTE kWorkstation = 1;
    // The cast holds only because the caller has stated the larger size.
    auto& more = *static_cast<OSVERSIONINFOEXA*>(version);
    more.wServicePackMajor = static_cast<WORD>(servicePack);
    more.wServicePackMinor = more.wSuiteMask = more.wReserved = 0;
    more.wProductType = kWorkstation;
  }
  return TRUE;
}

void WINAPI GetNativeSystemInfo(SYSTEM_INFO* information) {
  *information = {};
  information->wProcessorArchitecture = PROCESSOR_ARCHITECTURE_AMD64;
  information->dwPageSize = static_cast<DWORD>(sysconf(_SC_PAGESIZE));
  information->dwNumberOfProcessors = static_cast<DWORD>(sysconf(_SC_NPROCESSORS_ONLN));
}
