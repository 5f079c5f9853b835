// Sending, posting and taking messages.

#include <algorithm>

#include "platform/base/Entry.h"
#include "platform/base/LastError.h"
#include "platform/gui/windows/Foreign.h"
#include "platform/gui/windows/Input.h"
#include "platform/gui/windows/MessageQueue.h"
#include "platform/gui/windows/Pictures.h"
#include "platform/gui/windows/Tree.h"
#include "platform/sync/Wait.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

// The references keep the windows alive once the lock is released, so a caller can send to them
// without holding it, even when a handler destroys some of them meanwhile.
std::vector<WindowRef> topLevels() {
  WindowsHold hold;
  std::vector<WindowRef> all;
  for (Window* window : windows().topLevels) all.push_back(window->shared_from_this());
  return all;
}

// Time and pointer are those of the posting, not of the taking.
MSG newMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  POINT pointer{};
  GetCursorPos(&pointer);
  return {window, message, wParam, lParam, GetTickCount(), pointer};
}

}  // namespace

// A null name matches everything, and case is ignored in both. The first match in the order of the
// top-level list wins.
HWND findOwnWindow(const char* className, const char* title) {
  WindowsHold hold;
  auto is = [](const std::string& text, const char* wanted) {
    return !wanted || foldCase(std::string_view(text)) == foldCase(std::string_view(wanted));
  };
  for (Window* window : windows().topLevels)
    if (is(window->kind->name, className) && is(window->title, title)) return window->handle;
  return nullptr;
}

// An unknown handle gives 0, which a caller cannot tell from a handler that answered 0. The step
// holds its own reference to the window, so the window outlives its wait for the other thread.
LRESULT sendToOwn(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  auto window = findWindow(handle);
  return window ? onThreadOf(window, [=] { return window->call(message, wParam, lParam); }) : 0;
}

// False for an unknown handle, and also when the window's thread has ended and its queue takes
// nothing more.
bool postToOwn(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  auto window = findWindow(handle);
  return window && window->queue->post(newMessage(handle, message, wParam, lParam));
}

// Works on a copy of the list: a window that an earlier handler destroyed is no longer found by
// its handle and is passed over.
void broadcastToOwn(UINT message, WPARAM wParam, LPARAM lParam) {
  for (auto& window : topLevels()) sendToOwn(window->handle, message, wParam, lParam);
}

}  // namespace platform

using namespace platform;

LRESULT WINAPI SendMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  // A broadcast answers TRUE whatever the handlers said.
  if (window != HWND_BROADCAST)
    return (isForeign(window) ? sendToOther : sendToOwn)(window, message, wParam, lParam);
  broadcastToOwn(message, wParam, lParam);
  broadcastToOthers(message, wParam, lParam);
  return TRUE;
}

BOOL WINAPI PostMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  // Without a window the message goes to the calling thread itself. DispatchMessageA has no
  // procedure to give it to, so the program's loop must look at it before dispatching.
  if (!window) return PostThreadMessageA(GetCurrentThreadId(), message, wParam, lParam);
  return (isForeign(window) ? postToOther : postToOwn)(window, message, wParam, lParam)
             ? TRUE
             : fail(ERROR_INVALID_WINDOW_HANDLE);
}

BOOL WINAPI PostThreadMessageA(DWORD threadId, UINT message, WPARAM wParam, LPARAM lParam) {
  // Unlike own(), this makes no queue: posting to a thread that has none yet fails.
  auto queue = MessageQueue::of(threadId);
  bool isPosted = queue && queue->post(newMessage(nullptr, message, wParam, lParam));
  return isPosted ? TRUE : fail(ERROR_INVALID_THREAD_ID);
}

void WINAPI PostQuitMessage(int exitCode) {
  MessageQueue::own()->quit(exitCode);
}

BOOL WINAPI GetMessageA(LPMSG message, HWND window, UINT first, UINT last) {
  // -1 and not 0, which would look like WM_QUIT to the caller.
  if (!message) return fail<BOOL>(ERROR_INVALID_PARAMETER, -1);
  if (window && !findWindow(window)) return -1;
  MessageQueue::own()->next(*message, Wanted(window, first, last));
  return message->message != WM_QUIT;
}

BOOL WINAPI PeekMessageA(LPMSG message, HWND window, UINT first, UINT last, UINT remove) {
  if (!message) return fail(ERROR_INVALID_PARAMETER);
  // Just PM_NOREMOVE and PM_REMOVE are known; a further flag such as PM_NOYIELD is refused, not
  // ignored.
  if (remove > PM_REMOVE) return fail(ERROR_NOT_SUPPORTED);
  if (window && !findWindow(window)) return FALSE;
  showPicturesNowAndThen();
  return MessageQueue::own()->peek(*message, Wanted(window, first, last), remove == PM_REMOVE);
}

DWORD WINAPI MsgWaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL all, DWORD milliseconds,
                                       DWORD kinds) {
  if (all) return fail(ERROR_NOT_SUPPORTED, WAIT_FAILED);
  // One place stays free for the messages, which count as the object behind the last: with 3
  // handles, WAIT_OBJECT_0 + 3 means that a message waits.
  if (count >= MAXIMUM_WAIT_OBJECTS) return fail(ERROR_INVALID_PARAMETER, WAIT_FAILED);
  // The wait gets bare pointers; these references keep the objects alive until it is over, even if
  // a handle is closed meanwhile.
  std::vector<std::shared_ptr<Waitable>> held;
  std::vector<Waitable*> objects;
  for (HANDLE handle : std::span(handles, count)) {
    objects.push_back(held.emplace_back(findOneOfSeveral(handle)).get());
    if (!objects.back()) return WAIT_FAILED;
  }
  return MessageQueue::own()->waitForAny(std::move(objects), milliseconds, kinds);
}

LRESULT WINAPI DispatchMessageA(const MSG* message) {
  if (!message) return 0;
  // A timer with a procedure bypasses the window. The address comes out of a message, so it is
  // entered only if this thread's timers have it; otherwise the message is dropped with 0.
  if (message->message == WM_TIMER && message->lParam) {
    auto procedure = reinterpret_cast<TIMERPROC>(message->lParam);
    if (MessageQueue::own()->timers.has(procedure))
      enter(procedure, message->hwnd, UINT{WM_TIMER}, message->wParam, GetTickCount());
    return 0;
  }
  return message->hwnd ? sendToOwn(message->hwnd, message->message, message->wParam, message->lParam) : 0;
}

LRESULT WINAPI CallWindowProcA(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  return procedure(window, message, wParam, lParam);
}

DWORD WINAPI GetMessagePos() {
  // Both coordinates are cut to 16 bits: x = -5 becomes 0xFFFB in the low word, so callers must
  // read the halves as signed.
  const MSG& last = MessageQueue::own()->last;
  return static_cast<DWORD>(MAKELONG(static_cast<WORD>(last.pt.x), static_cast<WORD>(last.pt.y)));
}

HWND WINAPI FindWindowA(LPCSTR className, LPCSTR title) {
  HWND found = findOwnWindow(className, title);
  return found ? found : findForeignWindow(className, title);
}
