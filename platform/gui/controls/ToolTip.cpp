// A small text that appears when the pointer rests on a tool.
//
//   nothing --pointer on a tool--> waits --it rests--> shows --it leaves, a click, some seconds--> nothing
//
// After a click or those seconds the tool keeps quiet until the pointer has left it.

#include <algorithm>
#include <map>
#include <vector>

#include "platform/base/Immortal.h"
#include "platform/base/Lock.h"
#include "platform/gui/controls/Control.h"
#include "platform/gui/screen/Screens.h"
#include "platform/include/commctrl.h"

namespace platform {
namespace {

constexpr UINT_PTR kShow = 1, kHide = 2, kLook = 3;  // timers
constexpr UINT kUsualDelay = 500, kUsualStay = 5000, kLookEach = 100;
constexpr int kBelowPointer = 20, kBeside = 8, kAround = 5;  // the text's distances, together

/// Windows whose mouse messages a tool tip reads along.
struct Watched {
  WNDPROC procedure;
  HWND tip;
};
struct Watch {
  Lock lock;
  std::map<HWND, Watched> windows GUARDED_BY(lock);
};

LRESULT CALLBACK watch(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  Watched watched;
  {
    LockHold hold(immortal<Watch>().lock);
    watched = immortal<Watch>().windows[window];
    if (message == WM_NCDESTROY) immortal<Watch>().windows.erase(window);
  }
  if (message >= WM_MOUSEFIRST && message <= WM_MOUSELAST) {
    MSG told{window, message, wParam, lParam, 0, {}};
    SendMessageA(watched.tip, TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&told));
  }
  return CallWindowProcA(watched.procedure, window, message, wParam, lParam);
}

class ToolTip : public Control {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    auto* tool = reinterpret_cast<TOOLINFOA*>(lParam);
    switch (message) {
      case WM_NCHITTEST:
        return HTTRANSPARENT;
      case WM_CREATE:
        // It gets no keys: neither by a click nor when a window closes below it.
        SetWindowLongA(window_, GWL_EXSTYLE, GetWindowLongA(window_, GWL_EXSTYLE) | LONG{WS_EX_NOACTIVATE});
        return 0;
      case WM_TIMER:
        tick(wParam);
        return 0;
      case TTM_ADDTOOLA:
        return add(*tool);
      case TTM_DELTOOLA:
        std::erase_if(tools_, [&](auto& other) { return other.is(*tool); });
        leave();
        return 0;
      case TTM_UPDATETIPTEXTA:
        for (auto& other : tools_)
          if (other.is(*tool)) other.text = textOf(*tool);
        return 0;
      case TTM_GETTOOLCOUNT:
        return static_cast<LRESULT>(tools_.size());
      case TTM_RELAYEVENT:
        follow(*reinterpret_cast<MSG*>(lParam));
        return 0;
      case TTM_ACTIVATE:
        isActive_ = wParam;
        if (!isActive_) hide();
        return 0;
      case TTM_POP:
        hide();
        return 0;
      case TTM_SETMAXTIPWIDTH:
        return std::exchange(widest_, static_cast<int>(lParam));
      case TTM_SETDELAYTIME: {
        UINT time = LOWORD(static_cast<uintptr_t>(lParam));
        if (wParam == TTDT_AUTOPOP)
          stay_ = time;
        else if (wParam != TTDT_RESHOW)
          delay_ = time;
        return 0;
      }
    }
    return Control::answer(message, wParam, lParam);
  }

  struct Tool {
    HWND window;
    UINT_PTR id;
    UINT flags;
    RECT area;
    std::string text;
    bool asks;  // its window for the text, each time

    bool is(const TOOLINFOA& other) const { return window == other.hwnd && id == other.uId; }
    HWND place() const { return flags & TTF_IDISHWND ? reinterpret_cast<HWND>(id) : window; }
    bool has(HWND pointed, POINT point) const {
      return pointed == place() && (flags & TTF_IDISHWND || contains(area, point));
    }
  };

  static std::string textOf(const TOOLINFOA& tool) {
    if (!tool.lpszText || tool.lpszText == LPSTR_TEXTCALLBACKA) return "";
    if (auto number = reinterpret_cast<uintptr_t>(tool.lpszText); number > 0xFFFF) return tool.lpszText;
    char text[256];
    LoadStringA(tool.hinst, static_cast<UINT>(reinterpret_cast<uintptr_t>(tool.lpszText)), text, sizeof text);
    return text;
  }

  BOOL add(const TOOLINFOA& tool) {
    tools_.push_back(
        {tool.hwnd, tool.uId, tool.uFlags, tool.rect, textOf(tool), tool.lpszText == LPSTR_TEXTCALLBACKA});
    HWND place = tools_.back().place();
    if (!(tool.uFlags & TTF_SUBCLASS) || !IsWindow(place)) return TRUE;
    LockHold hold(immortal<Watch>().lock);
    auto [watched, isNew] = immortal<Watch>().windows.try_emplace(place, Watched{nullptr, window_});
    if (isNew)
      watched->second.procedure = reinterpret_cast<WNDPROC>(
          SetWindowLongPtrA(place, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(watch)));
    return TRUE;
  }

  const Tool* current() const { return current_ < tools_.size() ? &tools_[current_] : nullptr; }

  void follow(const MSG& event) {
    if (event.message != WM_MOUSEMOVE) {
      hide();
      return;
    }
    POINT point = pointOf(event.lParam);
    auto found = std::ranges::find_if(tools_, [&](auto& tool) { return tool.has(event.hwnd, point); });
    auto index = static_cast<size_t>(found - tools_.begin());
    if (index == current_) return;
    leave();
    if (found == tools_.end() || !isActive_) return;
    current_ = index;
    SetTimer(window_, kShow, delay_, nullptr);
    SetTimer(window_, kLook, kLookEach, nullptr);
  }

  void tick(UINT_PTR timer) {
    if (timer == kShow) show();
    if (timer == kHide) hide();
    if (timer == kLook && !isPointedAt()) leave();
  }

  bool isPointedAt() const {
    POINT point{};
    GetCursorPos(&point);
    HWND below = WindowFromPoint(point);
    if (below) ScreenToClient(below, &point);
    return current() && current()->has(below, point);
  }

  void show() {
    KillTimer(window_, kShow);
    auto* tool = current();
    if (!tool || !isPointedAt() || (!has(TTS_ALWAYSTIP) && !GetActiveWindow())) return;
    text_ = tool->text;
    if (tool->asks) {
      NMTTDISPINFOA question{{window_, tool->id, TTN_GETDISPINFOA}, nullptr, "", nullptr, tool->flags, 0};
      question.lpszText = question.szText;
      SendMessageA(tool->window, WM_NOTIFY, tool->id, reinterpret_cast<LPARAM>(&question));
      text_ = question.lpszText ? question.lpszText : "";
    }
    if (text_.empty()) return;
    SIZE size = with([&](HDC dc) {
      RECT needed{0, 0, widest_ > 0 ? widest_ : 0, 0};
      UINT wrap = widest_ > 0 ? DT_WORDBREAK : 0;
      DrawTextA(dc, text_.data(), static_cast<int>(text_.size()), &needed, DT_CALCRECT | DT_NOPREFIX | wrap);
      return SIZE{needed.right + kBeside, needed.bottom + kAround};
    });
    POINT at{};
    GetCursorPos(&at);
    const auto free = screen::freeAreaAt({at.x, at.y});
    at.x = std::clamp<int>(at.x, free.left, std::max<int>(free.right - size.cx, free.left));
    bool fitsBelow = at.y + kBelowPointer + size.cy <= free.bottom;
    at.y = fitsBelow ? at.y + kBelowPointer : at.y - size.cy;
    SetWindowPos(window_, HWND_TOPMOST, at.x, at.y, size.cx, size.cy,
                 SWP_NOACTIVATE | SWP_NOOWNERZORDER | SWP_SHOWWINDOW);
    repaint();
    SetTimer(window_, kHide, stay_, nullptr);
  }

  void hide() {
    KillTimer(window_, kShow);
    KillTimer(window_, kHide);
    ShowWindow(window_, SW_HIDE);
  }
  void leave() {
    hide();
    KillTimer(window_, kLook);
    current_ = std::string::npos;
  }

  void paint(HDC dc, const RECT& area) override { look::toolTip(dc, area, text_, widest_ > 0); }

  std::vector<Tool> tools_;
  size_t current_ = std::string::npos;
  std::string text_;
  UINT delay_ = kUsualDelay, stay_ = kUsualStay;
  int widest_ = -1;  // then it goes on in a next line
  bool isActive_ = true;
};

}  // namespace

std::shared_ptr<Control> makeToolTip() {
  return std::make_shared<ToolTip>();
}

}  // namespace platform
