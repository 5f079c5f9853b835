#pragma once
// What people see of the computer's drives when they look for a file.

#include <string>
#include <vector>

namespace platform {

struct Folder {
  std::vector<std::string> folders, files;  // names by the alphabet

  /// Patterns such as "*.lst;*.txt" choose the files; "*.*" means all. A folder that cannot be read is empty.
  static Folder read(const std::string& path, const std::string& patterns);
};

/// "C:\" and so on.
std::vector<std::string> drives();
bool isFolder(const std::string& path);
bool isFile(const std::string& path);
/// Whether something could lie there: some letters are in no name.
bool isPossible(const std::string& path);
/// From a folder to a name as people write it: it may be a path, too, or "..".
std::string pathTo(const std::string& folder, const std::string& name);

}  // namespace platform
