#pragma once
#include <string>

namespace kiv {

/// Starts another program and waits for its end, two minutes at most. Serves this thread's windows meanwhile. False
/// when it does not start.
bool runProgram(const std::string& commandLine);

}  // namespace kiv
