#pragma once
#include <string>

namespace kiv {

/// Has this computer's host program do a step of the installation, named by its option, and waits for its end.
/// Answers 0 whatever came of it, for the host notes its failures itself; or the code for which it could not be
/// run. The library need not have started.
int runHostProgram(const std::string& option);

}  // namespace kiv
