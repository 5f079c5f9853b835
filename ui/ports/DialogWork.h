#pragma once
#include <afxwin.h>

#include <functional>
#include <vector>

#include "framework/threads/Thread.h"

namespace kiv {

/// Work that a dialog waits for without standing still. As long as the object lives, the named controls and the close
/// box are disabled, so that the dialog cannot end under the work.
class DialogWork {
public:
  /// The work runs on a thread of its own; behind it the message is posted to the dialog, with what the work has
  /// answered.
  DialogWork(CDialog& dialog, std::initializer_list<int> controls, std::function<WPARAM()> work,
             UINT message);
  /// Waits for the work. What was enabled before is enabled again.
  ~DialogWork();
  DialogWork(const DialogWork&) = delete;

private:
  void allowClose(bool allow);

  const HWND dialog_;
  std::vector<HWND> controls_;
  Thread thread_;
};

}  // namespace kiv
