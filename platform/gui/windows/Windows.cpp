#include <algorithm>
#include <map>
#include <mutex>
#include <vector>

#include "platform/base/Entry.h"
#include "platform/base/Immortal.h"
#include "platform/base/LastError.h"
#include "platform/gui/windows/Foreign.h"
#include "platform/gui/windows/MessageQueue.h"
#include "platform/gui/windows/Window.h"
#include "platform/sync/Wait.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

/// The windows and classes of this process.
struct Windows {
  std::mutex mutex;  // guards all below; no procedure is called with it held
  std::map<HWND, std::shared_ptr<Window>> byHandle;
  std::map<std::string, WNDPROC> classes;  // by name, folded
  uint16_t last = 0;

  HWND newHandle(DWORD process) {
    HWND handle;
    do {
      if (++last == 0) ++last;
      handle = reinterpret_cast<HWND>(uintptr_t{process << 16 | last});
    } while (byHandle.contains(handle));
    return handle;
  }
  std::vector<std::shared_ptr<Window>> all() {
    std::lock_guard lock(mutex);
    std::vector<std::shared_ptr<Window>> found;
    for (auto& [handle, window] : byHandle) found.push_back(window);
    return found;
  }
};

Windows& windows() {
  return immortal<Windows>();
}

template <class Result = BOOL>
Result noSuchWindow() {
  return fail<Result>(ERROR_INVALID_WINDOW_HANDLE);
}

}  // namespace

LRESULT Window::call(UINT message, WPARAM wParam, LPARAM lParam) {
  return isGone ? 0 : enter(procedure, handle, message, wParam, lParam);
}

std::shared_ptr<Window> findWindow(HWND handle) {
  std::lock_guard lock(windows().mutex);
  auto found = windows().byHandle.find(handle);
  return found == windows().byHandle.end() ? noSuchWindow<std::shared_ptr<Window>>() : found->second;
}

void forgetWindowsOf(DWORD thread) {
  std::lock_guard lock(windows().mutex);
  std::erase_if(windows().byHandle, [&](auto& entry) {
    if (entry.second->thread != thread) return false;
    return entry.second->isGone = true;
  });
}

HWND findOwnWindow(const char* className, const char* title) {
  for (auto& window : windows().all())
    if ((!className || window->className == foldCase(std::string_view(className))) &&
        (!title || foldCase(window->title) == foldCase(std::string_view(title))))
      return window->handle;
  return nullptr;
}

LRESULT sendToOwn(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  auto window = findWindow(handle);
  if (!window) return 0;
  if (window->thread == GetCurrentThreadId()) return window->call(message, wParam, lParam);
  auto sent = std::make_shared<SentMessage>(window, message, wParam, lParam);
  if (!window->queue->send(sent)) return noSuchWindow<LRESULT>();
  MessageQueue::own()->waitFor(*sent);
  return sent->result;
}

bool postToOwn(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  auto window = findWindow(handle);
  return window && window->queue->post({handle, message, wParam, lParam, GetTickCount(), {}});
}

void broadcastToOwn(UINT message, WPARAM wParam, LPARAM lParam) {
  for (auto& window : windows().all()) sendToOwn(window->handle, message, wParam, lParam);
}

}  // namespace platform

using namespace platform;

ATOM WINAPI RegisterClassA(const WNDCLASSA* given) {
  if (!given || !given->lpszClassName || !given->lpfnWndProc) return fail<ATOM>(ERROR_INVALID_PARAMETER);
  std::lock_guard lock(windows().mutex);
  auto [entry, isNew] =
      windows().classes.emplace(foldCase(std::string_view(given->lpszClassName)), given->lpfnWndProc);
  constexpr ATOM kFirst = 0xC000;
  return isNew ? static_cast<ATOM>(kFirst + windows().classes.size())
               : fail<ATOM>(ERROR_CLASS_ALREADY_EXISTS);
}

BOOL WINAPI UnregisterClassA(LPCSTR className, HINSTANCE) {
  std::string name = foldCase(std::string_view(className ? className : ""));
  std::lock_guard lock(windows().mutex);
  if (std::ranges::any_of(windows().byHandle, [&](auto& entry) { return entry.second->className == name; }))
    return fail(ERROR_CLASS_HAS_WINDOWS);
  return windows().classes.erase(name) ? TRUE : fail(ERROR_CLASS_DOES_NOT_EXIST);
}

HWND WINAPI CreateWindowExA(DWORD, LPCSTR className, LPCSTR title, DWORD, int, int, int, int, HWND parent,
                            HMENU menu, HINSTANCE, LPVOID) {
  if (parent || menu) return fail<HWND>(ERROR_NOT_SUPPORTED);
  DWORD process = joinProcesses();
  if (!process) return fail<HWND>(ERROR_NOT_ENOUGH_MEMORY);
  auto window = std::make_shared<Window>();
  window->className = foldCase(std::string_view(className ? className : ""));
  window->title = title ? title : "";
  window->thread = GetCurrentThreadId();
  window->queue = MessageQueue::own();
  std::lock_guard lock(windows().mutex);
  auto found = windows().classes.find(window->className);
  if (found == windows().classes.end()) return fail<HWND>(ERROR_CANNOT_FIND_WND_CLASS);
  window->procedure = found->second;
  window->handle = windows().newHandle(process);
  windows().byHandle[window->handle] = window;
  return window->handle;
}

BOOL WINAPI DestroyWindow(HWND handle) {
  auto window = findWindow(handle);
  if (!window) return FALSE;
  if (window->thread != GetCurrentThreadId()) return fail(ERROR_ACCESS_DENIED);
  window->call(WM_DESTROY, 0, 0);
  window->isGone = true;
  MessageQueue::own()->forget(handle);
  std::lock_guard lock(windows().mutex);
  return windows().byHandle.erase(handle) ? TRUE : noSuchWindow();  // its own procedure may have been faster
}

BOOL WINAPI ShowWindow(HWND handle, int how) {
  auto window = findWindow(handle);
  return window && window->isVisible.exchange(how != SW_HIDE);
}

BOOL WINAPI UpdateWindow(HWND window) {
  return findWindow(window) != nullptr;
}

// Nobody sees it.
HCURSOR WINAPI LoadCursorA(HINSTANCE, LPCSTR name) {
  return reinterpret_cast<HCURSOR>(const_cast<LPSTR>(name));
}

HWND WINAPI FindWindowA(LPCSTR className, LPCSTR title) {
  HWND found = findOwnWindow(className, title);
  return found ? found : findForeignWindow(className, title);
}

LRESULT WINAPI DefWindowProcA(HWND window, UINT message, WPARAM, LPARAM) {
  if (message == WM_CLOSE) DestroyWindow(window);
  return 0;
}

LRESULT WINAPI SendMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (window != HWND_BROADCAST)
    return (isForeign(window) ? sendToOther : sendToOwn)(window, message, wParam, lParam);
  broadcastToOwn(message, wParam, lParam);
  broadcastToOthers(message, wParam, lParam);
  return TRUE;
}

BOOL WINAPI PostMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  return (isForeign(window) ? postToOther : postToOwn)(window, message, wParam, lParam) ? TRUE
                                                                                        : noSuchWindow();
}

BOOL WINAPI GetMessageA(LPMSG message, HWND window, UINT first, UINT last) {
  if (!message) return fail<BOOL>(ERROR_INVALID_PARAMETER, -1);
  if (window || first || last) return fail<BOOL>(ERROR_NOT_SUPPORTED, -1);
  MessageQueue::own()->next(*message);
  return message->message != WM_QUIT;
}

BOOL WINAPI PeekMessageA(LPMSG message, HWND window, UINT first, UINT last, UINT remove) {
  if (!message) return fail(ERROR_INVALID_PARAMETER);
  if (window || first || last || remove > PM_REMOVE) return fail(ERROR_NOT_SUPPORTED);
  return MessageQueue::own()->peek(*message, remove == PM_REMOVE);
}

DWORD WINAPI MsgWaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL all, DWORD milliseconds,
                                       DWORD kinds) {
  Deadline deadline(milliseconds);
  if (all || kinds != QS_ALLINPUT) return fail(ERROR_NOT_SUPPORTED, WAIT_FAILED);
  if (count >= MAXIMUM_WAIT_OBJECTS) return fail(ERROR_INVALID_PARAMETER, WAIT_FAILED);
  std::vector<std::shared_ptr<Waitable>> held;
  std::vector<Waitable*> objects;
  for (HANDLE handle : std::span(handles, count)) {
    objects.push_back(held.emplace_back(findOneOfSeveral(handle)).get());
    if (!objects.back()) return WAIT_FAILED;
  }
  return MessageQueue::own()->waitForAny(std::move(objects), deadline);
}

BOOL WINAPI PostThreadMessageA(DWORD threadId, UINT message, WPARAM wParam, LPARAM lParam) {
  auto queue = MessageQueue::of(threadId);
  bool isPosted = queue && queue->post({nullptr, message, wParam, lParam, GetTickCount(), {}});
  return isPosted ? TRUE : fail(ERROR_INVALID_THREAD_ID);
}

BOOL WINAPI TranslateMessage(const MSG*) {
  return FALSE;
}

LRESULT WINAPI DispatchMessageA(const MSG* message) {
  return message && message->hwnd
             ? sendToOwn(message->hwnd, message->message, message->wParam, message->lParam)
             : 0;
}

void WINAPI PostQuitMessage(int exitCode) {
  MessageQueue::own()->quit(exitCode);
}
