#pragma once
#include <sys/types.h>

#include <functional>
#include <string>

namespace platform {

/// Makes a file unless there is one. It appears under its name complete and with its final mode, whoever else
/// makes it at the same moment and however this process ends: `fill` writes it under another name.
void makeFile(const std::string& path, mode_t mode, const std::function<void(const std::string&)>& fill);

}  // namespace platform
