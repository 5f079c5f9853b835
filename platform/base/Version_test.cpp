/*
 * Checks the version answers and how GetComputerNameA reports sizes. The settings are tested from
 * outside: a small program is started anew for each row of a table, prints what it is told, and
 * its output is compared. The other tests call the functions in the test process itself.
 */
#include <gtest/gtest.h>
#include <windows.h>

#include <cstdio>
#include <cstring>

#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"

namespace {

// Modules ask for the version while they load.
const struct AtLoad {
  OSVERSIONINFOA version = {sizeof(version), 0, 0, 0, 0, {}};
  // Members are initialized in order of declaration, so the size is in place before this call
  // reads it.
  BOOL known = GetVersionExA(&version);
} kAtLoad;

TEST_PROGRAM(teller) {
  OSVERSIONINFOEXA version = {};
  version.dwOSVersionInfoSize = sizeof(version);
  bool extended = GetVersionExA(&version);
  // The plain size must work for both families. This call rewrites only the common part, so the
  // service pack number from the extended one survives for the output.
  version.dwOSVersionInfoSize = sizeof(OSVERSIONINFOA);
  GetVersionExA(&version);
  // The mask drops the version that the older family has in the upper half: 0x040A07CE becomes
  // 1998.
  printf("%u: %u.%u.%u '%s' %d", version.dwPlatformId, version.dwMajorVersion, version.dwMinorVersion,
         version.dwBuildNumber & 0xFFFF, version.szCSDVersion, extended ? version.wServicePackMajor : -1);
  return 0;
}

TEST(Version, IsWhatTheComputerIsSetTo) {
  struct {
    const char *settings, *version;
  } const kVersions[] = {
      {"", "2: 5.1.2600 'Service Pack 2' 2"},
      {"version=95", "1: 4.0.950 '' -1"},
      {"version=98", "1: 4.10.1998 '' -1"},
      {"version=me", "1: 4.90.3000 '' -1"},
      {"version=4.0;servicepack=6", "2: 4.0.1381 'Service Pack 6' 6"},
      {"version=5.0;servicepack=0", "2: 5.0.2195 '' 0"},
      {"version=5.2;servicepack=1", "2: 5.2.3790 'Service Pack 1' 1"},
      {"version=6.1", "2: 6.1.0 'Service Pack 2' 2"},
  };
  for (auto& version : kVersions) {
    platform::Program teller = platform::Computer::own().start("teller", version.settings);
    EXPECT_EQ(teller.wait(), 0u);
    EXPECT_EQ(teller.output(), version.version) << version.settings;
  }
}

TEST(Version, IsKnownWhileModulesLoad) {
  EXPECT_TRUE(kAtLoad.known);
  EXPECT_EQ(kAtLoad.version.dwMajorVersion, 5u);
}

TEST(Version, WrongSizeIsRefused) {
  OSVERSIONINFOA version = {20, 0, 0, 0, 0, {}};
  EXPECT_FALSE(GetVersionExA(&version));
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
}

TEST(ComputerName, TellsTheSizeItNeeds) {
  char name[MAX_COMPUTERNAME_LENGTH + 1], again[sizeof(name)];
  DWORD size = sizeof(name);
  ASSERT_TRUE(GetComputerNameA(name, &size));
  EXPECT_EQ(size, strlen(name));
  // The length without the terminator is one too small: a name of 5 characters offers 5, is told
  // 6, and succeeds with 6.
  DWORD needed = size;
  EXPECT_FALSE(GetComputerNameA(again, &needed));
  EXPECT_EQ(GetLastError(), ERROR_BUFFER_OVERFLOW);
  EXPECT_EQ(needed, size + 1);
  EXPECT_TRUE(GetComputerNameA(again, &needed));
  EXPECT_STREQ(again, name);
}

}  // namespace
