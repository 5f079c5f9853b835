#include <unistd.h>

#include <algorithm>
#include <cstdlib>

#include "platform/base/Root.h"
#include "platform/include/winbase.h"

void WINAPI GlobalMemoryStatus(LPMEMORYSTATUS status) {
  constexpr SIZE_T kMost = 16 << 20;
  const auto page = static_cast<SIZE_T>(sysconf(_SC_PAGESIZE));
  const SIZE_T all = static_cast<SIZE_T>(sysconf(_SC_PHYS_PAGES)) * page,
               free = static_cast<SIZE_T>(sysconf(_SC_AVPHYS_PAGES)) * page;
  const std::string given = platform::computerSetting("memory", "");
  const SIZE_T available = given.empty() ? std::min(free, kMost) : std::strtoull(given.c_str(), nullptr, 10);
  constexpr SIZE_T kAddresses = SIZE_T{1} << 47;
  *status = {sizeof *status,
             static_cast<DWORD>((all - free) * 100 / all),
             all,
             available,
             all,
             available,
             kAddresses,
             kAddresses};
}
