#include "platform/computer/Desk.h"

#include <algorithm>
#include <iostream>

#include "platform/computer/DeskDoors.h"
#include "platform/computer/DeskFailure.h"
#include "platform/gui/screen/Presence.h"
#include "platform/include/winuser.h"

namespace platform {

using screen::Seen;

struct Desk::State {
  struct Thread {
    HANDLE handle;
    DWORD id;
  };
  screen::Presence presence;
  std::vector<Thread> threads;

  bool isDone() const {
    return std::ranges::all_of(
        threads, [](auto& thread) { return WaitForSingleObject(thread.handle, 0) == WAIT_OBJECT_0; });
  }
  bool owns(HWND window) const {
    DWORD process = 0;
    const DWORD id = GetWindowThreadProcessId(window, &process);
    return process == GetCurrentProcessId() && std::ranges::find(threads, id, &Thread::id) != threads.end();
  }
};

Desk::Desk() : state_(std::make_unique<State>()) {}

Desk::~Desk() {
  const bool isDone = doors::waitUntil([&] {
    if (state_->isDone()) return true;
    for (auto& seen : doors::windows()) {
      auto window = reinterpret_cast<HWND>(static_cast<uintptr_t>(seen.window));
      if (seen.is(Seen::kEnabled) && state_->owns(window)) PostMessageA(window, WM_CLOSE, 0, 0);
    }
    return false;
  });
  if (!isDone) std::cerr << "a window of this test does not close:\n" << list();
  for (auto& thread : state_->threads) CloseHandle(thread.handle);
}

void Desk::start(std::function<void()> body) {
  auto run = [](LPVOID given) -> DWORD {
    (*std::unique_ptr<std::function<void()>>(static_cast<std::function<void()>*>(given)))();
    return 0;
  };
  auto given = std::make_unique<std::function<void()>>(std::move(body));
  DWORD id = 0;
  HANDLE thread = CreateThread(nullptr, 0, run, given.get(), 0, &id);
  if (!thread) throw std::runtime_error("no thread for a window");
  given.release();
  state_->threads.push_back({thread, id});
}

DeskWindow Desk::window(const std::string& title) {
  Seen found;
  const bool isThere = doors::waitUntil([&] {
    auto all = doors::windows();
    auto window = std::ranges::find(all, title, &Seen::text);
    if (window != all.end()) found = *window;
    return window != all.end();
  });
  if (!isThere) failAtDesk("there is no window \"" + title + "\"");
  return DeskWindow(found.window, title);
}

DeskWindow Desk::window() {
  Seen front;
  const bool isThere = doors::waitUntil([&] {
    auto all = doors::windows();
    if (!all.empty()) front = all[0];
    return !all.empty();
  });
  if (!isThere) failAtDesk("there is no window");
  return DeskWindow(front.window, front.text);
}

bool Desk::has(const std::string& title) {
  return std::ranges::any_of(doors::windows(), [&](auto& window) { return window.text == title; });
}

void Desk::until(const std::function<bool()>& condition) {
  if (!doors::waitUntil(condition)) failAtDesk("what the test waits for does not come");
}

std::string Desk::list() {
  return listWindows();
}

void Desk::picture(const std::string& file) {
  savePicture(file);
}

}  // namespace platform
