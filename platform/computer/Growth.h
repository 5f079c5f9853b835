#pragma once
#include <functional>

namespace platform {

/// Repeats a step some hundred times, and fails the test when this process has more and more threads, files,
/// mappings or memory after it. `ownBytes` is what the test itself keeps of each step.
void expectNoGrowth(const std::function<void()>& step, long ownBytes = 0);

/// How many threads and open files this process has, for what is too slow to be repeated so often.
long countThreadsAndFiles();

}  // namespace platform
