#pragma once
#include <functional>

namespace platform {

/// Repeats a step some hundred times, and fails the test when this process has more and more threads, files,
/// mappings, GDI objects or memory after it. `ownBytes` is what the test itself keeps of each step.
void expectNoGrowth(const std::function<void()>& step, long ownBytes = 0);

/// What this process has, for a test that takes its rounds by itself.
struct Usage {
  long threads, files, mappings;
  long heap;          // in bytes; 0 under a sanitizer
  long namedObjects;  // of all processes of its computer
  long gdiObjects;    // device contexts, brushes, fonts ...
  long windows;       // their children, too
};
Usage measureUsage();

/// How many threads and open files this process has, for what is too slow to be repeated so often.
long countThreadsAndFiles();

}  // namespace platform
