/*
 * Reads and writes counters through the profile functions of Windows, in a file of the Windows
 * folder. add() reads and then writes, and it is the object's lock that keeps other programs from
 * counting in between.
 */
#include "driver/settings/CounterFile.h"

#include <cstdlib>

#include "framework/base/Exception.h"

namespace kiv {

static std::string findInWindowsFolder(const std::string& name) {
  char folder[MAX_PATH];
  GetWindowsDirectoryA(folder, sizeof folder);
  return std::string(folder) + '\\' + name;
}

CounterFile::CounterFile(const std::string& name) : path_(findInWindowsFolder(name)) {}

std::string CounterFile::getSections() const {
  for (std::string names(260, '\0');; names.resize(2 * names.size())) {
    const DWORD size = GetPrivateProfileStringA(nullptr, nullptr, "", names.data(),
                                                static_cast<DWORD>(names.size()), path_.c_str());
    // A list that does not fit answers the buffer's size less 2: 258 of 260 doubles the buffer and
    // asks again, 257 is complete.
    if (size + 2 < names.size()) return names.substr(0, size);
  }
}

std::string CounterFile::get(const std::string& section, const char* key) const {
  char text[260];
  GetPrivateProfileStringA(section.c_str(), key, "", text, sizeof text, path_.c_str());
  return text;
}

void CounterFile::set(const std::string& section, const char* key, const std::string& value) const {
  if (!WritePrivateProfileStringA(section.c_str(), key, value.c_str(), path_.c_str()))
    throwLastError("CounterFile::set() " + path_);
}

// A missing key reads as empty text, which strtoull() turns into 0, so the first count needs no
// preparation.
void CounterFile::add(const std::string& section, const char* key, uint64_t count) const {
  set(section, key, std::to_string(std::strtoull(get(section, key).c_str(), nullptr, 10) + count));
}

}  // namespace kiv
