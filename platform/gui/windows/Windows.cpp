#include <algorithm>

#include "platform/base/Entry.h"
#include "platform/base/LastError.h"
#include "platform/gui/windows/MessageQueue.h"
#include "platform/gui/windows/Tree.h"

namespace platform {

static thread_local int depth = 0;

void WindowsLock::lock() {
  if (depth++ == 0) mutex_.lock();
}

void WindowsLock::unlock() {
  if (--depth == 0) mutex_.unlock();
}

bool WindowsLock::isMine() {
  return depth > 0;
}

LRESULT Window::call(UINT message, WPARAM wParam, LPARAM lParam) {
  if (isGone) return 0;
  if (WindowsLock::isMine()) std::abort();
  WNDPROC current;
  {
    WindowsHold hold;
    current = procedure;
  }
  // The window may go meanwhile; the queue stays as long as its thread.
  auto& work = queue->work;
  const uint64_t before = work.load(std::memory_order_relaxed);
  work.store(reinterpret_cast<uintptr_t>(handle) << 32 | message, std::memory_order_relaxed);
  LRESULT result = enter(current, handle, message, wParam, lParam);
  work.store(before, std::memory_order_relaxed);
  return result;
}

WindowRef findWindow(HWND handle) {
  WindowsHold hold;
  auto found = windows().byHandle.find(handle);
  return found == windows().byHandle.end() ? fail<WindowRef>(ERROR_INVALID_WINDOW_HANDLE) : found->second;
}

WindowRef findOwnThreadsWindow(HWND handle) {
  auto window = findWindow(handle);
  return window && window->thread != GetCurrentThreadId() ? fail<WindowRef>(ERROR_ACCESS_DENIED) : window;
}

LRESULT onThreadOf(const WindowRef& window, std::function<LRESULT()> step) {
  if (window->thread == GetCurrentThreadId()) return step();
  auto sent = std::make_shared<SentMessage>(std::move(step));
  if (!window->queue->send(sent)) return fail<LRESULT>(ERROR_INVALID_WINDOW_HANDLE);
  MessageQueue::own()->waitFor(*sent);
  return sent->result;
}

void laterOnThreadOf(const WindowRef& window, std::function<void()> step) {
  window->queue->send(std::make_shared<SentMessage>([step = std::move(step)] {
    step();
    return LRESULT{0};
  }));
}

int copyText(std::string_view text, LPSTR buffer, int size) {
  if (!buffer || size <= 0) return 0;
  size_t length = text.copy(buffer, static_cast<size_t>(size) - 1);
  buffer[length] = 0;
  return static_cast<int>(length);
}

void forgetWindowsOf(DWORD thread) {
  WindowsHold hold;
  auto& all = windows().byHandle;
  auto isOfThread = [&](auto& entry) { return entry.second->thread == thread; };
  for (auto next = all.begin(); (next = std::ranges::find_if(all, isOfThread)) != all.end();)
    unlink(*next->second);
}

}  // namespace platform
