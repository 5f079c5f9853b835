#pragma once
// For tests: a window with controls in it, which writes down what they report.

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "platform/gui/look/Sheet.h"
#include "platform/include/commctrl.h"

namespace platform {

class TestParent {
public:
  explicit TestParent(int width = 300, int height = 200, const char* title = "") {
    static const ATOM kClass = [] {
      WNDCLASSA description{};
      description.lpfnWndProc = procedure;
      description.cbWndExtra = sizeof(TestParent*);
      description.hCursor = LoadCursorA(nullptr, IDC_ARROW);
      description.hbrBackground = GetSysColorBrush(COLOR_BTNFACE);
      description.lpszClassName = "Test parent";
      return RegisterClassA(&description);
    }();
    EXPECT_TRUE(kClass);
    window_ = CreateWindowExA(0, "Test parent", title, WS_POPUP | WS_VISIBLE, 0, 0, width, height, nullptr,
                              nullptr, nullptr, nullptr);
    SetWindowLongPtrA(window_, 0, reinterpret_cast<LONG_PTR>(this));
    width_ = width;
    height_ = height;
  }
  ~TestParent() {
    if (IsWindow(window_)) DestroyWindow(window_);
  }
  TestParent(const TestParent&) = delete;
  operator HWND() const { return window_; }

  HWND add(const char* className, const char* text, DWORD style, RECT place = {10, 10, 110, 40}) {
    return CreateWindowExA(0, className, text, style | WS_CHILD | WS_VISIBLE, place.left, place.top,
                           place.right - place.left, place.bottom - place.top, window_,
                           reinterpret_cast<HMENU>(static_cast<UINT_PTR>(++lastId_)), nullptr, nullptr);
  }

  /// What has been reported since the last question, each as "CONTROL:CODE" with the codes of WM_COMMAND and WM_NOTIFY.
  std::string heard() { return std::exchange(heard_, ""); }
  /// Runs before the report is answered.
  std::function<void(int id, int code)> onReport;
  std::function<LRESULT(UINT message, WPARAM, LPARAM)> onMessage;

  /// The client area as it looks once all is painted.
  Sheet picture() {
    rest();
    return Sheet(window_, width_, height_);
  }
  /// Until somebody closes the window.
  void serve() {
    for (MSG message; IsWindow(window_) && GetMessageA(&message, nullptr, 0, 0) > 0;) {
      TranslateMessage(&message);
      DispatchMessageA(&message);
    }
  }
  static void rest() {
    for (MSG message; PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE);) {
      TranslateMessage(&message);
      DispatchMessageA(&message);
    }
  }

private:
  static LRESULT CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* parent = reinterpret_cast<TestParent*>(GetWindowLongPtrA(window, 0));
    if (parent && message == WM_COMMAND) return parent->hear(LOWORD(wParam), HIWORD(wParam)), 0;
    if (parent && message == WM_NOTIFY) {
      auto& header = *reinterpret_cast<NMHDR*>(lParam);
      parent->hear(static_cast<int>(header.idFrom), static_cast<int>(header.code));
    }
    if (parent && parent->onMessage)
      if (LRESULT result = parent->onMessage(message, wParam, lParam)) return result;
    return DefWindowProcA(window, message, wParam, lParam);
  }
  void hear(int id, int code) {
    heard_ += (heard_.empty() ? "" : " ") + std::to_string(id) + ":" + std::to_string(code);
    if (onReport) onReport(id, code);
  }

  HWND window_;
  int width_, height_, lastId_ = 0;
  std::string heard_;
};

// What people do, as the control's window gets it.

inline void press(HWND control, POINT at, UINT message = WM_LBUTTONDOWN) {
  SendMessageA(control, message, MK_LBUTTON, MAKELONG(at.x, at.y));
}
inline void release(HWND control, POINT at) {
  SendMessageA(control, WM_LBUTTONUP, 0, MAKELONG(at.x, at.y));
}
inline void click(HWND control, POINT at = {5, 5}) {
  press(control, at);
  release(control, at);
}
inline void key(HWND control, int code) {
  SendMessageA(control, WM_KEYDOWN, static_cast<WPARAM>(code), 0);
  SendMessageA(control, WM_KEYUP, static_cast<WPARAM>(code), 0);
}
inline void type(HWND control, std::string_view letters) {
  for (char letter : letters) SendMessageA(control, WM_CHAR, static_cast<BYTE>(letter), 0);
}
inline std::string textOf(HWND control) {
  char text[200];
  GetWindowTextA(control, text, sizeof text);
  return text;
}

}  // namespace platform
