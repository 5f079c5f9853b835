#pragma once
#include <chrono>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/Inner.h"
#include "platform/threads/ExitCode.h"

namespace platform {

/// A program started by this process: by CreateProcessA, or by the fixture on any computer. The destructor
/// kills what still runs. Used by one thread at a time.
class PLATFORM_INNER Child {
public:
  struct Surroundings {
    std::vector<std::string> variables = {};   // "NAME=value", before those of this process
    int input = -1, output = -1, errors = -1;  // open files in place of this process's own
    std::vector<int> files = {};               // more of them, open under the same numbers
    bool detached = false;                     // from the terminal, whose Ctrl-C would end it too
  };

  /// Throws std::system_error when the file cannot be run.
  Child(const std::string& file, const std::vector<std::string>& words, const Surroundings& surroundings);
  ~Child();
  Child(const Child&) = delete;

  DWORD id() const { return id_; }
  /// False when it still runs after so long.
  bool waitForEnd(std::chrono::milliseconds limit);
  /// Waits for the end.
  DWORD exitCode();
  void kill();

private:
  ExitCodeFile codeFile_;
  pid_t id_;
  std::optional<DWORD> code_;
};

}  // namespace platform
