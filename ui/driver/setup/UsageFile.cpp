/*
 * Keeps the record of installations in the product's counter file, with one section for each pair
 * of model and port. WriteInstallRecord() starts a section once, and countInstallation() later
 * raises the count in all sections of a model. Both do nothing when the product names no such
 * file.
 */
#include "ui/driver/setup/UsageFile.h"

#include <winspool.h>

#include <cstdio>
#include <cstring>

#include "driver/settings/CounterFile.h"
#include "framework/base/StringBuilder.h"
#include "ui/driver/Product.h"

namespace kiv {
namespace {

/// "12/27/26"
std::string getToday() {
  SYSTEMTIME now;
  GetLocalTime(&now);
  char text[16];
  // The remainders keep each number at two digits, so 2026 becomes 26 and the text fits its
  // buffer.
  std::snprintf(text, sizeof text, "%02u/%02u/%02u", now.wMonth % 100U, now.wDay % 100U, now.wYear % 100U);
  return text;
}

}  // namespace

void WriteInstallRecord(const std::string& model, const std::string& port) {
  // Only what follows the last "\" of the port is used: "\\server\laser" gives "laser". Without a
  // "\" rfind() gives npos, which plus 1 is 0, and the whole port stays.
  const std::string name = getUsageFileName(), section = model + ", " + port.substr(port.rfind('\\') + 1);
  if (name.empty()) return;
  const CounterFile file(name);
  // A start date marks the section as written, so a printer added again keeps its first date and
  // its count.
  if (!file.get(section, "ST").empty()) return;
  OSVERSIONINFOA system{};
  system.dwOSVersionInfoSize = sizeof system;
  GetVersionExA(&system);
  const std::pair<const char*, std::string> record[] = {{"ST", getToday()},
                                                        {"LT", getToday()},
                                                        {"MJV", std::to_string(system.dwMajorVersion)},
                                                        {"MNV", std::to_string(system.dwMinorVersion)},
                                                        {"BN", std::to_string(system.dwBuildNumber)},
                                                        {"PL", std::to_string(system.dwPlatformId)},
                                                        {"NU", "1"},
                                                        {"INFO", system.szCSDVersion}};
  // The text of the service pack may be empty, and then gets no entry.
  for (const auto& [key, value] : record)
    if (!value.empty()) file.set(section, key, value);
}

void countInstallation(const std::string& model) {
  const std::string name = getUsageFileName();
  if (name.empty()) return;
  const CounterFile file(name);
  const std::string sections = file.getSections();
  // The names stand one behind another, each with a zero at its end; the string's own zero ends
  // the last one.
  for (size_t at = 0; at < sections.size(); at += std::strlen(&sections[at]) + 1) {
    const std::string section = &sections[at];
    // The model is what stands before the first comma, as WriteInstallRecord() wrote it.
    if (section.substr(0, section.find(',')) != model) continue;
    file.add(section, "NU", 1);
    file.set(section, "LT", getToday());
  }
}

std::string getDriverName(DWORD level, const BYTE* driver) {
  // A level 1 record starts with the name. Levels such as 2, 3, 4 and 6 have the version before
  // it, so one cast serves them.
  const LPWSTR name = level == 1 ? *reinterpret_cast<const LPWSTR*>(driver)
                                 : reinterpret_cast<const DRIVER_INFO_2W*>(driver)->pName;
  return name ? toNarrowString(std::u16string(name)) : "";
}

}  // namespace kiv
