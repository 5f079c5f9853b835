#pragma once
#include <functional>
#include <memory>

#include "platform/threads/Child.h"
#include "platform/threads/CommandLine.h"

namespace platform {

/// Starts a program without a console: there is nothing to read, and what it writes on standard error is kept in
/// run/errors.log, for nothing that a fault or a sanitizer says of it should be lost. Throws like Child.
PLATFORM_INNER std::unique_ptr<Child> startInBackground(const Command& command,
                                                        std::vector<std::string> variables = {},
                                                        std::vector<int> files = {});

/// Takes the child's end from Linux whenever it comes, then calls `ended` with its exit code, on a thread of its
/// own. The child lives on when this process ends first.
PLATFORM_INNER void letRun(
    std::unique_ptr<Child> child, std::function<void(DWORD)> ended = [](DWORD) {});

}  // namespace platform
