#pragma once
#include <string>

namespace kiv {

/// Whether a computer can be reached, named with or without "\\" before it. This one always can, and so can the
/// empty name. Answers 0 or the network's code.
int checkRemoteHost(const std::string& host);

}  // namespace kiv
