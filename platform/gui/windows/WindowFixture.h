#pragma once
#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <utility>

#include "platform/gui/raster/Pixels.h"
#include "platform/gui/screen/Stage.h"
#include "platform/include/winuser.h"

namespace platform {

constexpr raster::Colour kFace = 0xD4D0C8, kBlue = 0x0A246A, kWhite = 0xFFFFFF;

/// Windows of the test's own thread, what people do with them, and what they show.
class Windows : public testing::Test {
protected:
  using Handler = std::function<LRESULT(HWND window, WPARAM wParam, LPARAM lParam)>;

  Windows() {
    WNDCLASSA kind{};
    kind.style = CS_DBLCLKS;
    kind.lpfnWndProc = procedure;
    kind.hbrBackground = reinterpret_cast<HBRUSH>(static_cast<ULONG_PTR>(COLOR_BTNFACE + 1));
    kind.lpszClassName = "Test";
    RegisterClassA(&kind);
    handlers().clear();
  }
  ~Windows() override {
    handlers().clear();  // what they write to has gone
    while (!tops_.empty()) {
      DestroyWindow(tops_.back());
      tops_.pop_back();
    }
    rest();
  }

  /// A visible window with so much room inside, its corner at (100, 100) on the screen.
  HWND open(int width, int height, DWORD style = WS_POPUP | WS_VISIBLE, HWND owner = nullptr) {
    tops_.push_back(CreateWindowExA(0, "Test", "Window", style, 100, 100, width, height, owner, nullptr,
                                    nullptr, nullptr));
    return tops_.back();
  }
  /// Into the window that was opened last, or another.
  HWND add(int x, int y, int width, int height, HWND parent = nullptr, DWORD style = WS_CHILD | WS_VISIBLE) {
    return CreateWindowExA(0, "Test", "", style, x, y, width, height, parent ? parent : tops_.back(), nullptr,
                           nullptr, nullptr);
  }
  /// What the window does with a message instead of the default handling.
  void on(HWND window, UINT message, Handler handler) { handlers()[{window, message}] = std::move(handler); }
  /// The same, and then the default handling.
  void note(HWND window, UINT message, std::function<void(WPARAM, LPARAM)> step) {
    on(window, message, [=](HWND handle, WPARAM wParam, LPARAM lParam) {
      step(wParam, lParam);
      return DefWindowProcA(handle, message, wParam, lParam);
    });
  }
  /// Fills its client area in one colour whenever it paints.
  void paintIn(HWND window, int colour) {
    on(window, WM_PAINT, [=](HWND handle, WPARAM, LPARAM) {
      PAINTSTRUCT paint;
      HDC dc = BeginPaint(handle, &paint);
      RECT all;
      GetClientRect(handle, &all);
      FillRect(dc, &all, GetSysColorBrush(colour));
      EndPaint(handle, &paint);
      return 0;
    });
  }

  /// Handles all messages that are there.
  void rest() {
    MSG message;
    while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) {
      TranslateMessage(&message);
      DispatchMessageA(&message);
    }
  }

  void moveTo(HWND window, int x, int y) { put(screen::Input::kMove, window, x, y, 0); }
  void press(HWND window, int x, int y) { put(screen::Input::kPress, window, x, y, VK_LBUTTON); }
  void release(HWND window, int x, int y) { put(screen::Input::kRelease, window, x, y, VK_LBUTTON); }

  void click(HWND window, int x, int y) {
    press(window, x, y);
    release(window, x, y);
  }
  /// With whatever is held, which is let go then.
  void key(uint32_t code, char character = 0) {
    putKey(screen::Input::kKeyDown, code, character);
    putKey(screen::Input::kKeyUp, code);
    if (held_) putKey(screen::Input::kKeyUp, std::exchange(held_, 0));
  }
  void hold(uint32_t code) { putKey(screen::Input::kKeyDown, held_ = code); }

  /// 0xRRGGBB, from the corner of the window's client area.
  raster::Colour colourAt(HWND window, int x, int y) {
    POINT point{x, y};
    ClientToScreen(window, &point);
    for (auto& shown : screen::shownWindows())
      if (shown.window == window || IsChild(shown.window, window))
        return shown.picture->surface->picture().at(raster::Point{point.x, point.y} - shown.corner) &
               0xFFFFFF;
    return ~0u;
  }

private:
  using Handlers = std::map<std::pair<HWND, UINT>, Handler>;
  static Handlers& handlers() {
    static Handlers all;
    return all;
  }
  static LRESULT CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto found = handlers().find({window, message});
    if (found == handlers().end()) return DefWindowProcA(window, message, wParam, lParam);
    Handler handler = found->second;
    return handler(window, wParam, lParam);
  }
  void put(screen::Input::Kind kind, HWND window, int x, int y, uint32_t key) {
    POINT point{x, y};
    ClientToScreen(window, &point);
    screen::Input input{kind};
    input.point = {point.x, point.y};
    input.key = key;
    input.time = time_ += kApart;
    screen::takeInput(input);
    rest();
  }

  void putKey(screen::Input::Kind kind, uint32_t code, char character = 0) {
    screen::Input input{kind};
    input.key = code;
    input.character = static_cast<uint8_t>(character);
    screen::takeInput(input);
  }

  /// So that two clicks are two.
  static constexpr uint32_t kApart = 1000;

  std::vector<HWND> tops_;
  uint32_t time_ = 0;
  uint32_t held_ = 0;
};

}  // namespace platform
