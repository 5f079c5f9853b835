#include "platform/gui/windows/Timers.h"

#include <algorithm>

#include "platform/base/Clock.h"
#include "platform/base/LastError.h"
#include "platform/gui/windows/MessageQueue.h"
#include "platform/gui/windows/Window.h"

namespace platform {

constexpr UINT kShortest = 10;

std::vector<Timers::Timer>::iterator Timers::find(HWND window, UINT_PTR id) {
  return std::ranges::find_if(timers_, [&](auto& timer) { return timer.window == window && timer.id == id; });
}

UINT_PTR Timers::set(HWND window, UINT_PTR id, UINT milliseconds, TIMERPROC procedure) {
  if (!window && find(window, id) == timers_.end()) id = ++lastId_;
  UINT period = std::max(milliseconds, kShortest);
  Timer timer{window, id, period, procedure, clockMilliseconds() + period};
  auto found = find(window, id);
  if (found == timers_.end())
    timers_.push_back(timer);
  else
    *found = timer;
  return id;
}

bool Timers::kill(HWND window, UINT_PTR id) {
  auto found = find(window, id);
  if (found == timers_.end()) return false;
  timers_.erase(found);
  return true;
}

void Timers::forget(HWND window) {
  std::erase_if(timers_, [&](auto& timer) { return timer.window == window; });
}

bool Timers::has(TIMERPROC procedure) const {
  return std::ranges::any_of(timers_, [&](auto& timer) { return timer.procedure == procedure; });
}

DWORD Timers::milliseconds(const Wanted& wanted) const {
  const uint64_t now = clockMilliseconds();
  uint64_t wait = INFINITE;
  for (auto& timer : timers_)
    if (wanted.has(timer.window, WM_TIMER)) wait = std::min(wait, timer.due - std::min(now, timer.due));
  return static_cast<DWORD>(wait);
}

bool Timers::peek(MSG& message, const Wanted& wanted, bool remove) {
  const uint64_t now = clockMilliseconds();
  Timer* next = nullptr;
  for (auto& timer : timers_)
    if (timer.due <= now && wanted.has(timer.window, WM_TIMER) && (!next || timer.due < next->due))
      next = &timer;
  if (!next) return false;
  if (remove) next->due = now + next->period;
  message = {next->window, WM_TIMER, next->id, reinterpret_cast<LPARAM>(next->procedure), GetTickCount(), {}};
  return true;
}

}  // namespace platform

using namespace platform;

UINT_PTR WINAPI SetTimer(HWND window, UINT_PTR id, UINT milliseconds, TIMERPROC procedure) {
  if (window && !findOwnThreadsWindow(window)) return 0;
  UINT_PTR result = MessageQueue::own()->timers.set(window, id, milliseconds, procedure);
  return window && !result ? TRUE : result;
}

BOOL WINAPI KillTimer(HWND window, UINT_PTR id) {
  return MessageQueue::own()->timers.kill(window, id) ? TRUE : fail(ERROR_INVALID_PARAMETER);
}
