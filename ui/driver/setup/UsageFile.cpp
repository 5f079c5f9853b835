#include "ui/driver/setup/UsageFile.h"

#include <winspool.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"
#include "ui/driver/Product.h"

namespace kiv {
namespace {

/// Empty when nothing is counted.
std::string getPath() {
  const std::string name = getUsageFileName();
  char folder[MAX_PATH];
  GetWindowsDirectoryA(folder, sizeof folder);
  return name.empty() ? name : std::string(folder) + '\\' + name;
}

/// "12/27/26"
std::string getToday() {
  SYSTEMTIME now;
  GetLocalTime(&now);
  char text[16];
  std::snprintf(text, sizeof text, "%02u/%02u/%02u", now.wMonth % 100U, now.wDay % 100U, now.wYear % 100U);
  return text;
}

class Section {
public:
  Section(std::string path, std::string name) : path_(std::move(path)), name_(std::move(name)) {}

  std::string get(const char* key) const {
    char text[260];
    GetPrivateProfileStringA(name_.c_str(), key, "", text, sizeof text, path_.c_str());
    return text;
  }
  void set(const char* key, const std::string& value) const {
    if (!WritePrivateProfileStringA(name_.c_str(), key, value.c_str(), path_.c_str()))
      throwLastError("Section::set() " + path_);
  }

private:
  const std::string path_, name_;
};

/// Texts with a zero behind each.
std::string getSectionNames(const std::string& path) {
  std::string names(260, '\0');
  for (;; names.resize(2 * names.size())) {
    const DWORD size = GetPrivateProfileStringA(nullptr, nullptr, "", names.data(),
                                                static_cast<DWORD>(names.size()), path.c_str());
    if (size + 2 < names.size()) return names.substr(0, size);
  }
}

}  // namespace

void writeInstallRecord(const std::string& model, const std::string& port) {
  const std::string path = getPath();
  if (path.empty()) return;
  const Section section(path, model + ", " + port.substr(port.rfind('\\') + 1));
  if (!section.get("ST").empty()) return;
  OSVERSIONINFOA system{};
  system.dwOSVersionInfoSize = sizeof system;
  GetVersionExA(&system);
  section.set("ST", getToday());
  section.set("LT", getToday());
  section.set("MJV", std::to_string(system.dwMajorVersion));
  section.set("MNV", std::to_string(system.dwMinorVersion));
  section.set("BN", std::to_string(system.dwBuildNumber));
  section.set("PL", std::to_string(system.dwPlatformId));
  section.set("NU", "1");
  if (*system.szCSDVersion) section.set("INFO", system.szCSDVersion);
}

void countInstallation(const std::string& model) {
  const std::string path = getPath();
  if (path.empty()) return;
  const std::string names = getSectionNames(path);
  for (size_t at = 0; at < names.size(); at += std::strlen(&names[at]) + 1) {
    const std::string name = &names[at];
    if (name.substr(0, name.find(',')) != model) continue;
    const Section section(path, name);
    section.set("NU", std::to_string(std::strtoul(section.get("NU").c_str(), nullptr, 10) + 1));
    section.set("LT", getToday());
  }
}

std::string getDriverName(DWORD level, const BYTE* driver) {
  const LPWSTR name = level == 1 ? *reinterpret_cast<const LPWSTR*>(driver)
                                 : reinterpret_cast<const DRIVER_INFO_2W*>(driver)->pName;
  return name ? toNarrowString(std::u16string(name)) : "";
}

}  // namespace kiv
