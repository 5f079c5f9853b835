// What the screen asks of the windows, and what it brings them.

#include "platform/gui/screen/Stage.h"

#include <map>

#include "platform/gui/windows/Activation.h"
#include "platform/gui/windows/HitTest.h"
#include "platform/gui/windows/Input.h"
#include "platform/gui/windows/Menus.h"
#include "platform/gui/windows/MessageQueue.h"
#include "platform/gui/windows/Place.h"
#include "platform/gui/windows/Tree.h"

namespace platform::screen {
namespace {

/// Where a button went down, until one goes up. Its thread may capture the mouse when it comes to that, and then wants
/// what has happened since, wherever the pointer was.
HWND pressed GUARDED_BY(windowsLock) = nullptr;

/// Whose thread it is for.
HWND receiverOf(const Input& input) {
  WindowsHold hold;
  auto& now = platform::attention();
  if (input.kind == Input::kKeyDown || input.kind == Input::kKeyUp || input.kind == Input::kWheel)
    return now.focus ? now.focus : now.active;
  if (input.kind == Input::kPress) pressed = nullptr;
  HWND receiver = now.capture ? now.capture : pressed ? pressed : topLevelAt(input.point);
  if (input.kind == Input::kPress) pressed = receiver;
  if (input.kind == Input::kRelease) pressed = nullptr;
  return receiver;
}

void note(const Input& input) {
  WindowsHold hold;
  devices().pointer = input.point;
  if (input.kind == Input::kPress || input.kind == Input::kKeyDown) devices().isDown[input.key & 0xFF] = true;
  if (input.kind == Input::kRelease || input.kind == Input::kKeyUp)
    devices().isDown[input.key & 0xFF] = false;
}

/// Another process comes before this one, or no longer: the active window is left, and active again afterwards.
void comeOrGo(bool isInFront) {
  HWND handle;
  {
    WindowsHold hold;
    auto& now = platform::attention();
    handle = now.active ? now.active : isInFront ? now.suspended : nullptr;
  }
  auto window = handle ? findWindow(handle) : nullptr;
  if (window)
    laterOnThreadOf(window, isInFront ? resume : suspend);
  else if (!isInFront)
    tellOfFront(false);  // all are minimised, say
}

/// All windows have gone that way on the display.
void carry(raster::Point way) {
  std::vector<WindowRef> carried;
  {
    WindowsHold hold;
    for (Window* window : windows().topLevels) {
      if (!window->has(WS_VISIBLE)) continue;
      window->top.carried = window->top.carried + way;
      carried.push_back(window->shared_from_this());
    }
  }
  for (const auto& window : carried)
    laterOnThreadOf(window, [window] {
      raster::Point corner;
      {
        WindowsHold hold;
        if (window->top.carried == raster::Point{}) return;
        corner = seenArea(*window).corner();
      }
      place(window,
            {window->handle, nullptr, corner.x, corner.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE});
    });
}

}  // namespace

std::vector<Shown> shownWindows() {
  WindowsHold hold;
  std::vector<Shown> shown;
  for (Window* window : windows().topLevels) {
    if (!window->has(WS_VISIBLE) || !window->top.picture) continue;
    raster::Region outline(raster::Rect{0, 0, window->area.width(), window->area.height()});
    if (window->shape) outline &= *window->shape;
    shown.push_back(
        {window->handle, window->title, seenArea(*window).corner(), std::move(outline), window->top.picture});
  }
  return shown;
}

void takeInput(const Input& input) {
  if (input.kind == Input::kFront || input.kind == Input::kBehind)
    return comeOrGo(input.kind == Input::kFront);
  if (input.kind == Input::kMoved) return carry(input.point);
  note(input);
  HWND receiver = receiverOf(input);
  HWND watcher;
  {
    WindowsHold hold;
    watcher = devices().watcher;
  }
  if (auto window = watcher ? findWindow(watcher) : nullptr) laterOnThreadOf(window, checkWatcher);
  if (auto window = receiver ? findWindow(receiver) : nullptr) window->queue->put(input);
}

void closeWindows() {
  std::vector<HWND> all;
  HWND captor;
  {
    WindowsHold hold;
    captor = platform::attention().capture;
    for (Window* window : windows().topLevels)
      if (window->has(WS_VISIBLE) && !window->has(WS_DISABLED) && !(window->extendedStyle & WS_EX_NOACTIVATE))
        all.push_back(window->handle);
  }
  // An open menu, say, waits for the mouse.
  if (auto window = captor ? findWindow(captor) : nullptr) laterOnThreadOf(window, [] { ReleaseCapture(); });
  // Some only let their own buttons end them. Then their program's loop ends, as when it is told to quit.
  constexpr int kMostTimes = 5;
  static std::map<HWND, int> asked;
  for (HWND window : all) {
    if (!isAtRest(window)) continue;
    if (isAtWork(window))
      PostMessageA(window, WM_NULL, 0, 0);  // a question's own loop looks whether somebody is there
    else if (asked[window]++ < kMostTimes)
      PostMessageA(window, WM_SYSCOMMAND, SC_CLOSE, 0);
    else
      PostThreadMessageA(GetWindowThreadProcessId(window, nullptr), WM_QUIT, 0, 0);
  }
}

Attention attention() {
  WindowsHold hold;
  return {platform::attention().active, platform::attention().focus};
}

bool isAtRest(HWND handle) {
  auto window = findWindow(handle);
  return !window || window->queue->isAtRest();
}

Work workOf(HWND handle) {
  auto window = findWindow(handle);
  const uint64_t work = window ? window->queue->work.load() : 0;
  return {reinterpret_cast<HWND>(static_cast<uintptr_t>(work >> 32)), static_cast<UINT>(work)};
}

}  // namespace platform::screen
