#pragma once
// Linux hands 8 bits of an exit code to the parent; these programs end with 1063 and the like. So whoever
// starts one gives it an open file without a name, and the program's last act is to write its code there.
// Unlike a pipe that file neither blocks the program nor ends it when its parent is gone.

#include <csignal>
#include <string>

#include "platform/base/Descriptor.h"
#include "platform/include/windef.h"

namespace platform {

/// The parent's side.
class ExitCodeFile {
public:
  ExitCodeFile();
  /// To be open under the same number in the child, which learns it from this variable.
  int file() const { return file_; }
  std::string variable() const;
  /// What waitid has told about the end, made whole. A program that did not end by ExitProcess has its 8
  /// bits, a killed one 128 + signal as in a shell.
  DWORD read(const siginfo_t& end) const;

private:
  Descriptor file_;
};

/// The child's side; without such a parent it does nothing.
void reportExitCode(DWORD code);

}  // namespace platform
