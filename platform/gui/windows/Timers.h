#pragma once
#include <vector>

#include "platform/include/winuser.h"

namespace platform {

struct Wanted;

/// The timers of one thread, on the computer's clock. None keeps a message: one that is late comes once.
class Timers {
public:
  /// Answers its id, which is a new one when there is no window.
  UINT_PTR set(HWND window, UINT_PTR id, UINT milliseconds, TIMERPROC procedure);
  bool kill(HWND window, UINT_PTR id);
  void forget(HWND window);
  /// Whether a timer has this procedure: a message with another one is nobody's.
  bool has(TIMERPROC procedure) const;

  /// Until the next of them is due; INFINITE without any.
  DWORD milliseconds(const Wanted& wanted) const;
  bool peek(MSG& message, const Wanted& wanted, bool remove);

private:
  struct Timer {
    HWND window;
    UINT_PTR id;
    UINT period;
    TIMERPROC procedure;
    uint64_t due;
  };
  std::vector<Timer>::iterator find(HWND window, UINT_PTR id);

  std::vector<Timer> timers_;
  UINT_PTR lastId_ = 0x7FFF;
};

}  // namespace platform
