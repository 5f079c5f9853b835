/*
 * Gathers language, Windows version and command line options, each in a constructor, so the values
 * are complete once the object exists. What cannot be found out stays zero or empty and stops
 * nothing.
 */
#include "setup/coinstaller/Surroundings.h"

#include <sstream>

#include "setup/coinstaller/Trace.h"

namespace kiv {
namespace {

struct KnownSystem {
  DWORD platform, major, minor, firstBuild;
  const char *name, *family;
};
// Of several that fit, the last one.
constexpr KnownSystem kSystems[] = {
    {VER_PLATFORM_WIN32_WINDOWS, 4, 0, 0, "95", "9X"},
    {VER_PLATFORM_WIN32_WINDOWS, 4, 10, 0, "98FE", "9X"},
    {VER_PLATFORM_WIN32_WINDOWS, 4, 10, 2222, "98SE", "9X"},
    {VER_PLATFORM_WIN32_WINDOWS, 4, 90, 0, "ME", "9X"},
    {VER_PLATFORM_WIN32_NT, 4, 0, 0, "NT40", ""},
    {VER_PLATFORM_WIN32_NT, 5, 0, 0, "2K", "2KXP"},
    {VER_PLATFORM_WIN32_NT, 5, 1, 0, "XP", "2KXP"},
    {VER_PLATFORM_WIN32_NT, 5, 2, 0, "DOTNET", "2KXP"},
    {VER_PLATFORM_WIN32_NT, 6, 0, 0, "", "LH"},
};

}  // namespace

CLangInfo::CLangInfo() : system(GetSystemDefaultLangID()), user(GetUserDefaultLangID()) {
  if (!system) trace(kFailure, "GetSystemDefaultLangID failed");
  if (!user) trace(kFailure, "GetUserDefaultLangID failed");
}

COSInfo::COSInfo() {
  OSVERSIONINFOA version{};
  // GetVersionExA tells the structure's version by its size and fails without it.
  version.dwOSVersionInfoSize = sizeof version;
  GetVersionExA(&version);
  DWORD build = version.dwBuildNumber & 0xFFFF;  // the older family repeats its version above it
  // No early exit, so later rows win: 4.10 with build 2222 fits "98FE" and then "98SE", while
  // build 1998 fits only the first.
  for (auto& known : kSystems)
    if (known.platform == version.dwPlatformId && known.major == version.dwMajorVersion &&
        known.minor == version.dwMinorVersion && known.firstBuild <= build) {
      name = known.name;
      family = known.family;
    }
  trace(kLibrary, "Windows \"%s\" of family \"%s\"", name.c_str(), family.c_str());
}

CRunTimeParameters::CRunTimeParameters() {
  std::istringstream words(GetCommandLineA());
  for (std::string word; words >> word;) {
    if (word[0] != '-' && word[0] != '/') continue;
    // In "-LOG=2" end is 4, which gives the name "LOG" and the value "2". Without "=", both limits
    // fall back to the word's length and the value is empty. A repeated option keeps its last
    // value.
    size_t end = std::min(word.find('='), word.size());
    std::string value = word.substr(std::min(end + 1, word.size()));
    trace(kLibrary, "Option %s", word.c_str());
    options[word.substr(1, end - 1)] = value;
  }
}

}  // namespace kiv
