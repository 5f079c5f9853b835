#include "platform/gui/windows/MessageQueue.h"

#include <algorithm>
#include <map>

#include "platform/base/Immortal.h"
#include "platform/base/ThreadEnd.h"
#include "platform/gui/windows/Window.h"
#include "platform/sync/Wait.h"

namespace platform {
namespace {

/// By thread; guarded by the wait lock.
struct Queues : std::map<DWORD, std::shared_ptr<MessageQueue>> {};

DWORD waitForOne(Waitable& first, Waitable& second) {
  Waitable* objects[] = {&first, &second};
  return Wait(objects, false).run(Deadline(INFINITE));
}

}  // namespace

struct QueueEnd {
  static void step(DWORD id) { MessageQueue::end(id); }
};
static const AtThreadEnd atThreadEnd(QueueEnd::step);

std::shared_ptr<MessageQueue> MessageQueue::own() {
  DWORD id = GetCurrentThreadId();
  auto lock = lockWaits();
  auto& queue = immortal<Queues>()[id];
  if (!queue) queue = std::make_shared<MessageQueue>();
  return queue;
}

std::shared_ptr<MessageQueue> MessageQueue::of(DWORD threadId) {
  if (threadId == GetCurrentThreadId()) return own();
  auto lock = lockWaits();
  auto found = immortal<Queues>().find(threadId);
  return found == immortal<Queues>().end() ? nullptr : found->second;
}

// Whoever waits for an answer from this thread has one now.
void MessageQueue::end(DWORD threadId) {
  std::shared_ptr<MessageQueue> queue;
  std::deque<std::shared_ptr<SentMessage>> unanswered;
  {
    auto lock = lockWaits();
    auto found = immortal<Queues>().find(threadId);
    if (found == immortal<Queues>().end()) return;
    queue = std::move(found->second);
    immortal<Queues>().erase(found);
    queue->isOver_ = true;
    unanswered.swap(queue->sent_.items);
  }
  forgetWindowsOf(threadId);
  for (auto& message : unanswered) message->answer(0);
}

bool MessageQueue::send(const std::shared_ptr<SentMessage>& message) {
  auto lock = lockWaits();
  if (!isOver_) sent_.add(message);
  return !isOver_;
}

bool MessageQueue::post(const MSG& message) {
  auto lock = lockWaits();
  if (!isOver_) posted_.add(message);
  return !isOver_;
}

void MessageQueue::serve() {
  for (;;) {
    std::shared_ptr<SentMessage> next;
    {
      auto lock = lockWaits();
      if (sent_.items.empty()) return;
      next = sent_.items.front();
      sent_.items.pop_front();
    }
    next->answer(next->window->call(next->message, next->wParam, next->lParam));
  }
}

void MessageQueue::waitFor(Latch& answer) {
  while (waitForOne(answer, sent_) != WAIT_OBJECT_0) serve();
}

void MessageQueue::next(MSG& message) {
  while (!peek(message)) waitForOne(sent_, posted_);
}

bool MessageQueue::peek(MSG& message, bool remove) {
  serve();
  auto lock = lockWaits();
  if (!posted_.items.empty()) {
    message = posted_.items.front();
    if (remove) posted_.items.pop_front();
    return true;
  }
  if (!posted_.isOpenEnded) return false;
  if (remove) posted_.isOpenEnded = false;
  message = {nullptr, WM_QUIT, static_cast<WPARAM>(exitCode_), 0, GetTickCount(), {}};
  return true;
}

DWORD MessageQueue::waitForAny(std::vector<Waitable*> objects, const Deadline& deadline) {
  const DWORD message = WAIT_OBJECT_0 + static_cast<DWORD>(objects.size());
  objects.insert(objects.end(), {&posted_, &sent_});
  DWORD result = Wait(objects, false).run(deadline);
  return result == message + 1 ? message : result;
}

void MessageQueue::quit(int exitCode) {
  auto lock = lockWaits();
  exitCode_ = exitCode;
  posted_.isOpenEnded = true;
}

void MessageQueue::forget(HWND window) {
  auto lock = lockWaits();
  std::erase_if(posted_.items, [&](const MSG& message) { return message.hwnd == window; });
}

}  // namespace platform
