#pragma once
#include <atomic>

#include "platform/base/Waitable.h"

namespace platform {

/// What runs and once ends with a code: a thread or a process. Its end signals the handle.
class Execution : public Latch {
public:
  /// STILL_ACTIVE until the end.
  DWORD exitCode() const { return code_; }

  void end(DWORD code) {
    code_ = code;
    open();
  }

private:
  std::atomic<DWORD> code_ = STILL_ACTIVE;
};

template <class Kind>
BOOL getExitCode(const std::shared_ptr<Kind>& execution, LPDWORD code) {
  if (!execution) return FALSE;
  *code = execution->exitCode();
  return TRUE;
}

}  // namespace platform
