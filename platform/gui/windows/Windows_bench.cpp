#include <vector>

#include "measure/Bench.h"
#include "platform/include/winuser.h"

namespace {

/// One of four kinds of controls in each cell.
void openDialog() {
  HWND window = CreateWindowExA(0, "#32770", "Controls", WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_VISIBLE, 100,
                                100, 480, 300, nullptr, nullptr, nullptr, nullptr);
  constexpr const char* kClasses[] = {"Static", "Edit", "Button", "ListBox"};
  for (int i = 0; i < 40; ++i)
    CreateWindowExA(0, kClasses[i % 4], "Control", WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_BORDER,
                    i % 4 * 118 + 4, i / 4 * 26 + 4, 110, 22, window, nullptr, nullptr, nullptr);
  UpdateWindow(window);
  DestroyWindow(window);
  MSG message;
  while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) DispatchMessageA(&message);
}

void fillItsPixels() {
  static std::vector<uint32_t> pixels(480 * 300);
  std::fill(pixels.begin(), pixels.end(), pixels[7] + 1);
}

Bench opening("windows/dialog", "open, paint and close 40 controls", openDialog, "fill as many pixels",
              fillItsPixels);

}  // namespace
