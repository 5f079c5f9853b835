#include <gtest/gtest.h>
#include <windows.h>

#include <cstdio>
#include <cstdlib>

namespace {

// Modules ask for the version while they load.
const struct AtLoad {
  OSVERSIONINFOA version = {sizeof(version), 0, 0, 0, 0, {}};
  BOOL known = GetVersionExA(&version);
} kAtLoad;

[[noreturn]] void tellVersion() {
  OSVERSIONINFOEXA version = {};
  version.dwOSVersionInfoSize = sizeof(version);
  bool extended = GetVersionExA(&version);
  version.dwOSVersionInfoSize = sizeof(OSVERSIONINFOA);
  GetVersionExA(&version);
  fprintf(stderr, "%u: %u.%u.%u '%s' %d", version.dwPlatformId, version.dwMajorVersion,
          version.dwMinorVersion, version.dwBuildNumber & 0xFFFF, version.szCSDVersion,
          extended ? version.wServicePackMajor : -1);
  exit(0);
}

// The version is read when a process starts, so each setting gets a process of its own.
TEST(Version, IsWhatTheComputerIsSetTo) {
  testing::GTEST_FLAG(death_test_style) = "threadsafe";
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
    setenv("WINCONF", version.settings, 1);
    EXPECT_EXIT(tellVersion(), testing::ExitedWithCode(0), version.version);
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
  DWORD needed = size;
  EXPECT_FALSE(GetComputerNameA(again, &needed));
  EXPECT_EQ(GetLastError(), ERROR_BUFFER_OVERFLOW);
  EXPECT_EQ(needed, size + 1);
  EXPECT_TRUE(GetComputerNameA(again, &needed));
  EXPECT_STREQ(again, name);
}

}  // namespace
