/*
 * Keeps each thread's hooks in a list and calls them from the newest to the oldest. A call starts
 * at the newest hook of its kind, and an older one runs only when the hook before it passes the
 * call on through CallNextHookEx. That function finds its place by the record of the hook that is
 * running, not by the handle it is given. The list is thread_local, so no lock guards it.
 */
#include "platform/gui/windows/Hooks.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/base/Entry.h"
#include "platform/base/LastError.h"

namespace platform {
namespace {

struct Hook {
  HHOOK handle;
  int kind;
  HOOKPROC procedure;
};

/// A thread's hooks, the newest last, and the one that runs now.
struct Hooks {
  std::vector<Hook> all;
  uintptr_t made = 0;
  Hook running{};

  /// The newest of that kind that is older than `before`; null is newer than all.
  LRESULT call(int kind, HHOOK before, int code, WPARAM wParam, LPARAM lParam) {
    // Handles are a rising count, so the first smaller one from the back is the next older hook.
    // With hooks 1 and 3 of one kind and 2 of another, the call after 3 reaches 1.
    auto next = std::find_if(all.rbegin(), all.rend(), [&](const Hook& hook) {
      return hook.kind == kind && (!before || hook.handle < before);
    });
    if (next == all.rend()) return 0;
    // A copy, because the procedure may add or remove hooks while it runs. The outer record comes
    // back afterwards, so that nested calls do not lose their place.
    const Hook outer = std::exchange(running, *next);
    LRESULT result = enter(running.procedure, code, wParam, lParam);
    running = outer;
    return result;
  }
};

thread_local Hooks hooks;

}  // namespace

bool hookCreation(HWND window, CREATESTRUCTA& description, HWND insertAfter) {
  CBT_CREATEWNDA creation{&description, insertAfter};
  return hooks.call(WH_CBT, nullptr, HCBT_CREATEWND, reinterpret_cast<WPARAM>(window),
                    reinterpret_cast<LPARAM>(&creation)) == 0;
}

}  // namespace platform

using namespace platform;

HHOOK WINAPI SetWindowsHookExA(int kind, HOOKPROC procedure, HINSTANCE module, DWORD threadId) {
  if ((kind != WH_MSGFILTER && kind != WH_CBT) || !procedure || module || threadId != GetCurrentThreadId())
    return fail<HHOOK>(ERROR_INVALID_PARAMETER);
  auto handle = reinterpret_cast<HHOOK>(++hooks.made);
  hooks.all.push_back({handle, kind, procedure});
  return handle;
}

BOOL WINAPI UnhookWindowsHookEx(HHOOK handle) {
  bool found = std::erase_if(hooks.all, [&](const Hook& hook) { return hook.handle == handle; }) != 0;
  return found || fail(ERROR_INVALID_HANDLE);
}

LRESULT WINAPI CallNextHookEx(HHOOK, int code, WPARAM wParam, LPARAM lParam) {
  return hooks.running.procedure ? hooks.call(hooks.running.kind, hooks.running.handle, code, wParam, lParam)
                                 : 0;
}

BOOL WINAPI CallMsgFilterA(LPMSG message, int code) {
  return hooks.call(WH_MSGFILTER, nullptr, code, 0, reinterpret_cast<LPARAM>(message)) != 0;
}
