/*
 * Splits Windows paths into parent and root by their text alone, and asks the file system what
 * exists. parentOf and rootOf rest on isRootPath, which decides where climbing stops;
 * createNestedDirectory climbs the same way and makes folders on its way back down.
 */
#include "setup/coinstaller/Paths.h"

#include <windows.h>

#include <algorithm>

#include "setup/coinstaller/Trace.h"

namespace kiv {

bool isRootPath(const std::string& path) {
  if (path.starts_with("\\\\"))
    return std::count(path.begin() + 2, path.end(), '\\') == 1 && path.back() != '\\';
  return path == "\\" || (path.size() == 3 && path.ends_with(":\\"));
}

std::string parentOf(const std::string& path) {
  size_t end = path.find_last_of('\\');
  if (end == path.npos || isRootPath(path)) return "";
  std::string parent = path.substr(0, end);
  // A drive root keeps its "\": "C:\WINDOWS" is cut to "C:", and since "C:\" is a root, that is
  // the answer. "C:\a\b" simply gives "C:\a".
  return isRootPath(parent + '\\') ? parent + '\\' : parent;
}

std::string rootOf(const std::string& path) {
  std::string root = path;
  while (!root.empty() && !isRootPath(root)) root = parentOf(root);
  if (root.ends_with('\\')) root.pop_back();
  return root;
}

bool doesFileExist(const std::string& path) {
  TraceFunction function("doesFileExist");
  bool isAbsolute = path.starts_with('\\') || (path.size() > 1 && path[1] == ':');
  return isAbsolute && GetFileAttributesA(path.c_str()) != INVALID_FILE_ATTRIBUTES;
}

bool doesDirectoryExist(const std::string& path) {
  TraceFunction function("doesDirectoryExist");
  DWORD attributes = GetFileAttributesA(path.c_str());
  return attributes != INVALID_FILE_ATTRIBUTES && (attributes & FILE_ATTRIBUTE_DIRECTORY);
}

void createNestedDirectory(const std::string& path) {
  constexpr size_t kLongest = 1023;
  TraceFunction function("createNestedDirectory");
  if (path.empty() || path.size() > kLongest || isRootPath(path) || doesDirectoryExist(path)) return;
  // Parents come first, as CreateDirectoryA makes just the last folder of a path. A failure is
  // traced but not returned.
  createNestedDirectory(parentOf(path));
  if (CreateDirectoryA(path.c_str(), nullptr))
    trace(kLibrary, "Successfully created directory %s", path.c_str());
  else if (GetLastError() != ERROR_ALREADY_EXISTS)
    trace(kCallFailure, "Failed to create directory %s", path.c_str());
}

}  // namespace kiv
