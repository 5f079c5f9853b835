#include "ui/ports/DialogWork.h"

#include "framework/base/Exception.h"

namespace kiv {

DialogWork::DialogWork(CDialog& dialog, std::initializer_list<int> controls, std::function<WPARAM()> work,
                       UINT message)
    : dialog_(dialog), thread_([dialog = dialog_, work = std::move(work), message](ThreadRun&) -> DWORD {
        WPARAM result = 0;
        DWORD code = static_cast<DWORD>(guard([&] { result = work(); }));
        PostMessageA(dialog, message, result, 0);
        return code;
      }) {
  for (int id : controls) {
    HWND control = GetDlgItem(dialog_, id);
    if (control && IsWindowEnabled(control)) controls_.push_back(control);
  }
  thread_.launch();
  for (HWND control : controls_) EnableWindow(control, FALSE);
  allowClose(false);
}

DialogWork::~DialogWork() {
  thread_.join(INFINITE);
  for (HWND control : controls_) EnableWindow(control, TRUE);
  allowClose(true);
}

void DialogWork::allowClose(bool allow) {
  EnableMenuItem(GetSystemMenu(dialog_, FALSE), SC_CLOSE,
                 MF_BYCOMMAND | (allow ? MF_ENABLED : MF_GRAYED | MF_DISABLED));
}

}  // namespace kiv
