#pragma once
#include <string>

namespace kiv {

/// "C:\", "\" and "\\server\share".
bool isRootPath(const std::string& path);
/// "C:\" for "C:\WINDOWS"; empty above what has nothing above it.
std::string parentOf(const std::string& path);
/// The root that a path lies under, without a "\" at its end.
std::string rootOf(const std::string& path);

/// Whether a path begins at a root and the file system knows what it names: a file or a folder. A relative one is false
/// even when such a file lies in the current directory.
bool doesFileExist(const std::string& path);
bool doesDirectoryExist(const std::string& path);

/// Makes a folder and all that are missing above it. Ignores paths of 1024 characters or more.
void createNestedDirectory(const std::string& path);

}  // namespace kiv
