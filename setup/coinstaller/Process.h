#pragma once
#include <string>

namespace kiv {

/// Starts a program without a console; false when it cannot be started. With `wait`, returns when it has ended, and
/// lets the calling thread's windows work meanwhile.
bool runApp(const std::string& commandLine, bool wait);

}  // namespace kiv
