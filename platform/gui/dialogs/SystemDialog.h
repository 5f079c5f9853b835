#pragma once
#include "platform/gui/dialogs/Plan.h"

namespace platform {

/// A dialog by which the system itself asks people something. It lives as long as the question.
class SystemDialog {
protected:
  ~SystemDialog() = default;

  /// False when the person has turned back.
  bool run(const DialogPlan& plan, HWND owner);

  /// Before the dialog is seen.
  virtual void begin() = 0;
  /// True: the message is dealt with.
  virtual bool take(UINT message, WPARAM wParam, LPARAM lParam) = 0;

  HWND window_ = nullptr;

private:
  static INT_PTR CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
};

}  // namespace platform
