/*
 * Reads directories and turns names as people type them into whole paths with a drive and
 * backslashes. Each look at the disk goes through linuxPath, and names found there come back
 * through fromUtf8 before they are matched and sorted. Failures to open or query are taken as
 * error codes, so they end in an empty list or false. pathTo works on text alone and never asks
 * the disk.
 */
#include "platform/gui/dialogs/Folder.h"

#include <fnmatch.h>

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <sstream>

#include "platform/files/Paths.h"
#include "platform/include/fileapi.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

// "*.*" is a case of its own because fnmatch would ask for a dot and miss "README". An empty list
// of patterns fits nothing.
bool fits(const std::string& name, const std::string& patterns) {
  std::istringstream all(patterns);
  for (std::string pattern; std::getline(all, pattern, ';');)
    if (pattern == "*.*" || fnmatch(pattern.c_str(), name.c_str(), FNM_CASEFOLD) == 0) return true;
  return false;
}

std::filesystem::file_status statusOf(const std::string& path) {
  std::error_code error;
  return std::filesystem::status(linuxPath(path), error);
}

void sort(std::vector<std::string>& names) {
  std::ranges::sort(names, {}, [](const std::string& name) { return foldCase(name); });
}

}  // namespace

Folder Folder::read(const std::string& path, const std::string& patterns) {
  Folder folder;
  std::error_code error;
  // If the directory cannot be opened, the iterator starts at its end and both lists stay empty.
  for (auto& entry : std::filesystem::directory_iterator(linuxPath(path), error)) {
    std::string name = fromUtf8(entry.path().filename().string());
    // Folders are listed whatever the patterns say, so that one can always walk on through them.
    if (entry.is_directory(error))
      folder.folders.push_back(name);
    else if (fits(name, patterns))
      folder.files.push_back(name);
  }
  sort(folder.folders);
  sort(folder.files);
  return folder;
}

std::vector<std::string> drives() {
  // Room for 26 drives of four bytes each, terminator included, and for the empty string that
  // closes the list.
  char all[27 * sizeof "C:\\"] = "";
  GetLogicalDriveStringsA(sizeof all, all);
  std::vector<std::string> found;
  for (const char* drive = all; *drive; drive += found.back().size() + 1) found.push_back(drive);
  return found;
}

bool isFolder(const std::string& path) {
  return is_directory(statusOf(path));
}

bool isFile(const std::string& path) {
  return is_regular_file(statusOf(path));
}

bool isPossible(const std::string& path) {
  return !linuxPath(path).empty();
}

// From "C:\A\B", the name "..\x.txt" gives the path "\A\B\..\x.txt", whose steps leave
// "C:\A\x.txt". The folder has to begin with its drive, as its first two characters are taken for
// it.
std::string pathTo(const std::string& folder, const std::string& name) {
  std::string drive = folder.substr(0, 2), path = name;
  std::ranges::replace(path, '/', '\\');
  if (name.size() >= 2 && name[1] == ':')
    drive = name.substr(0, 2), path.erase(0, 2);
  else if (!path.starts_with('\\'))
    path = folder.substr(2) + "\\" + path;
  std::vector<std::string> steps;
  std::istringstream all(path);
  for (std::string step; std::getline(all, step, '\\');) {
    // A ".." at the root has nothing to remove and is dropped.
    if (step == ".." && !steps.empty()) steps.pop_back();
    if (!step.empty() && step != "." && step != "..") steps.push_back(step);
  }
  std::string whole = {static_cast<char>(toupper(drive[0])), ':'};
  for (auto& step : steps) whole += "\\" + step;
  // The root keeps its backslash: "C:\", not "C:".
  return steps.empty() ? whole + "\\" : whole;
}

}  // namespace platform
