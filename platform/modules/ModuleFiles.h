#pragma once
#include <string>

namespace platform {

/// The name that a caller means: ".dll" is added when there is no extension. Empty for what names no module:
/// only plain file names and full paths do, never a path from the current directory.
std::string moduleName(const char* given);

/// The Linux path of the file behind a module's name, or empty. Plain names are searched in the system
/// directory, then in the program's own.
std::string findModuleFile(const std::string& name);

/// The Windows path of the running program. Its name has the capitals that it was started with: programs search it for
/// their product's letters.
std::string programPath();
/// The Windows path of a file in the system directory.
std::string systemPath(const std::string& name);

}  // namespace platform
