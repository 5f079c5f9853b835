#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// Starts another program, which goes on without this one. Answers the system's code when it does not start.
DWORD startProgram(const std::string& commandLine);

}  // namespace kiv
