#pragma once
// Windows for tests of controls. One is opened on a thread of its own, as in a program:
//
//   struct Example : PlayedWindow {
//     Example() : PlayedWindow("Example", {60, 20}) { add(button_, "Button", 7, {0, 0, 60, 20}); }
//     COwnButton button_;
//   };
//
//   Opened<Example> example(desk);
//   desk.window("Example").click(7);
//   EXPECT_THAT(example.commands(), ElementsAre(7));

#include <afxwin.h>

#include <functional>
#include <optional>
#include <vector>

#include "platform/computer/Desk.h"
#include "tests/kit/Pixels.h"
#include "ui/util/links/CMemDC.h"

namespace kiv {

/// White and without a frame. It paints as our dialogs do, off-screen while it erases.
class PlayedWindow : public CWnd {
public:
  PlayedWindow(const char* title, CSize size, CPoint corner = {100, 100}) {
    CreateEx(0, nullptr, title, WS_POPUP, CRect(corner, size), nullptr, 0);
  }

  void add(CWnd& control, const char* kind, int id, const CRect& place, DWORD style = WS_VISIBLE,
           const char* text = "") {
    ::CreateWindowExA(0, kind, text, WS_CHILD | style, place.left, place.top, place.Width(), place.Height(),
                      m_hWnd, reinterpret_cast<HMENU>(INT_PTR{id}), nullptr, nullptr);
    control.SubclassDlgItem(static_cast<UINT>(id), this);
  }

  /// Shows itself and works until it is closed.
  void work() {
    ShowWindow(SW_SHOW);
    MSG message;
    while (::GetMessageA(&message, nullptr, 0, 0)) {
      if (PreTranslateMessage(&message)) continue;
      ::TranslateMessage(&message);
      ::DispatchMessageA(&message);
    }
  }

  std::vector<int> commands;
  int paints = 0;

protected:
  static constexpr UINT kDo = WM_APP;

  virtual void draw(CDC*) {}

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    switch (message) {
      case WM_ERASEBKGND: {
        ++paints;
        CMemDC dc(CDC::FromHandle(reinterpret_cast<HDC>(wParam)));
        CRect area;
        GetClientRect(area);
        dc->FillSolidRect(area, RGB(255, 255, 255));
        draw(dc);
        return FALSE;
      }
      case WM_COMMAND:
        commands.push_back(LOWORD(wParam));
        break;
      case WM_DESTROY:
        ::PostQuitMessage(0);
        break;
      case kDo:
        (*reinterpret_cast<const std::function<void()>*>(lParam))();
        return 0;
    }
    return CWnd::WindowProc(message, wParam, lParam);
  }

private:
  template <class Window>
  friend class Opened;
};

template <class Window>
class Opened {
public:
  explicit Opened(platform::Desk& desk) : desk_(desk) {
    const HANDLE made = ::CreateEventA(nullptr, FALSE, FALSE, nullptr);
    ended_ = desk.run([&] {
      Window window;
      window_ = &window;
      ::SetEvent(made);
      window.work();
    });
    ::WaitForSingleObject(made, INFINITE);
    ::CloseHandle(made);
  }
  ~Opened() {
    window_->PostMessage(WM_CLOSE);
    ended_.wait();
  }
  Opened(const Opened&) = delete;

  /// On the window's thread.
  void call(const std::function<void(Window&)>& what) {
    const std::function<void()> task = [&] { what(*window_); };
    window_->SendMessage(Window::kDo, 0, reinterpret_cast<LPARAM>(&task));
  }
  /// The numbers of the controls that have reported.
  std::vector<int> commands() {
    std::vector<int> result;
    call([&](Window& window) { result = window.commands; });
    return result;
  }

  /// When all is painted.
  Pixels pixels() {
    CString title;
    window_->GetWindowText(title);
    desk_.window(title.GetString()).colour(0, 0);  // waits for it
    std::optional<Pixels> result;
    call([&](Window& window) { result.emplace(window); });
    return *result;
  }

private:
  platform::Desk& desk_;
  Window* window_;
  std::future<void> ended_;
};

}  // namespace kiv
