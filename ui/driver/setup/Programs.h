#pragma once
#include <string>

namespace kiv {

/// As the person who adds the printer, without this program's console. False when it does not start.
bool startProgram(const std::string& commandLine);
/// Waits for its end, two minutes at most, and serves this thread's windows meanwhile.
bool runProgram(const std::string& commandLine);

}  // namespace kiv
