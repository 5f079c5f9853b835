#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// "Version 1.101.73.0"; empty for a module that does not tell.
std::string getModuleVersion(HMODULE module);

}  // namespace kiv
