#include "platform/programs/rundll32/InfInstaller.h"

#include <shlobj.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "platform/files/Links.h"
#include "platform/files/NewFile.h"
#include "platform/files/Paths.h"
#include "platform/registry/MachineKey.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

// How AddReg writes a value.
constexpr DWORD kKeepsOlder = 0x2, kKeyOnly = 0x10, kNumber = 0x10001, kTypes = 0xFFFF0001;

DWORD numberIn(const std::string& text) {
  return static_cast<DWORD>(strtoul(text.c_str(), nullptr, 0));
}

void check(DWORD code, const std::string& what) {
  if (code) throw std::runtime_error(what + ": error " + std::to_string(code));
}

/// Of a list's line, which names its place in the registry first.
std::string keyOf(const InfFile& file, UINT line) {
  std::string root = foldCase(file.text(line, 1)), path = file.text(line, 2);
  if (path.empty() || (root != "hklm" && root != "hkcr"))
    throw std::runtime_error("\"" + file.wholeText(line) + "\" names no key that can be changed");
  return root == "hkcr" ? "Software\\Classes\\" + path : path;
}

/// A file lies in the folder of its list, and nowhere else.
std::string fileIn(const std::string& folder, const std::string& name) {
  if (name.empty() || name.find_first_of("\\/:") != name.npos)
    throw std::runtime_error("\"" + name + "\" is no file's name");
  std::string place = linuxPath(folder + '\\' + name);
  if (place.empty()) throw std::runtime_error("\"" + folder + '\\' + name + "\" is no place on a drive");
  return place;
}

}  // namespace

InfInstaller::InfInstaller(const std::string& path)
    : source_(path.substr(0, path.find_last_of("\\/"))), file_(InfFile::open(path)) {}

void InfInstaller::run(const std::string& section) {
  struct {
    const char* directive;
    void (InfInstaller::*step)(const std::string& list) const;
  } const kSteps[] = {{"delfiles", &InfInstaller::deleteFiles},
                      {"copyfiles", &InfInstaller::copyFiles},
                      {"delreg", &InfInstaller::deleteEntries},
                      {"addreg", &InfInstaller::addEntries}};
  auto& lines = file_.linesOf(section);
  if (lines.empty()) throw std::runtime_error("it has no section \"" + section + "\"");
  for (auto& step : kSteps)
    for (UINT line : lines)
      if (foldCase(file_.text(line, 0)) == step.directive)
        for (UINT i = 1; i <= file_.fieldCount(line); ++i) (this->*step.step)(file_.text(line, i));
}

std::string InfInstaller::folderFor(const std::string& list) const {
  constexpr int kShellFolders = 16384;
  auto place = file_.fieldsOf("DestinationDirs", list.c_str());
  if (place.empty()) place = file_.fieldsOf("DestinationDirs", "DefaultDestDir");
  int number = place.empty() ? 0 : static_cast<int>(numberIn(place[0]));
  int folder = number == 10 ? CSIDL_WINDOWS : number == 11 ? CSIDL_SYSTEM : number - kShellFolders;
  char path[MAX_PATH];
  if (!SHGetSpecialFolderPathA(nullptr, path, folder, FALSE))
    throw std::runtime_error("there is no folder for \"" + list + "\"");
  return place.size() > 1 ? std::string(path) + '\\' + place[1] : path;
}

void InfInstaller::copyFile(const std::string& folder, const std::string& name,
                            const std::string& source) const {
  const HeldPlace from = holdFile(fileIn(source_, source));
  std::ifstream file(from.path, std::ios::binary);
  std::string to = fileIn(folder, name), content(std::istreambuf_iterator<char>(file), {});
  if (!file) throw std::runtime_error("\"" + source + "\" cannot be read");
  auto mode = static_cast<mode_t>(std::filesystem::status(from.path).permissions());
  makeFolders(std::filesystem::path(to).parent_path());
  check(replaceFile(holdName(to).path, mode, content), to);
}

void InfInstaller::copyFiles(const std::string& list) const {
  if (list.starts_with('@')) return copyFile(folderFor(""), list.substr(1), list.substr(1));
  for (UINT line : file_.linesOf(list)) {
    std::string name = file_.text(line, 1), source = file_.text(line, 2);
    copyFile(folderFor(list), name, source.empty() ? name : source);
  }
}

void InfInstaller::deleteFiles(const std::string& list) const {
  for (UINT line : file_.linesOf(list))
    std::filesystem::remove(holdName(fileIn(folderFor(list), file_.text(line, 1))).path);
}

void InfInstaller::addEntries(const std::string& list) const {
  for (UINT line : file_.linesOf(list)) {
    std::string path = keyOf(file_, line), name = file_.text(line, 3), data = file_.text(line, 5);
    DWORD type = numberIn(file_.text(line, 4));
    auto key = MachineKey::create(path);
    auto names = key.values();
    bool isThere = std::ranges::any_of(names, [&](auto& old) { return foldCase(old) == foldCase(name); });
    if ((type & kKeyOnly) || ((type & kKeepsOlder) && isThere)) {
      // it is as it shall be
    } else if ((type & kTypes) == kNumber) {
      key.set(name.c_str(), numberIn(data));
    } else if ((type & kTypes) == 0) {
      key.set(name.c_str(), data);
    } else {
      throw std::runtime_error("\"" + file_.wholeText(line) + "\" is neither a text nor a number");
    }
    check(key.code(), path);
  }
}

void InfInstaller::deleteEntries(const std::string& list) const {
  for (UINT line : file_.linesOf(list)) {
    std::string path = keyOf(file_, line);
    if (!MachineKey(path).exists()) continue;
    DWORD code;
    if (file_.fieldCount(line) > 2)
      code = MachineKey(path).remove(file_.text(line, 3).c_str()).code();
    else if (path.find('\\') != path.npos)
      code = deleteMachineKey(path);
    else
      throw std::runtime_error("\"" + path + "\" holds what belongs to everybody");
    if (code != ERROR_FILE_NOT_FOUND) check(code, path);
  }
}
