/*
 * Gives each thread a queue for sent and posted messages, input, painting and timers. Others add
 * to it under the wait lock and open news_, which wakes the owner. next() closes news_, looks
 * through the sources with peek() and sleeps when nothing wanted is there. Sent messages are run
 * by serve(), both in peek() and while the thread itself waits for an answer, so threads that send
 * to each other do not block. At the end of a thread its queue is closed and its unanswered
 * messages get 0.
 */
#include "platform/gui/windows/MessageQueue.h"

#include <algorithm>
#include <map>

#include "platform/base/Immortal.h"
#include "platform/base/ThreadEnd.h"
#include "platform/gui/screen/Stage.h"
#include "platform/gui/windows/Input.h"
#include "platform/gui/windows/Painting.h"
#include "platform/gui/windows/Pictures.h"
#include "platform/gui/windows/Tree.h"
#include "platform/sync/Wait.h"

namespace platform {
namespace {

/// By thread; guarded by the wait lock.
struct Queues : std::map<DWORD, std::shared_ptr<MessageQueue>> {};

}  // namespace

struct QueueEnd {
  static void step(DWORD id) { MessageQueue::end(id); }
};
static const AtThreadEnd atThreadEnd(QueueEnd::step);

// 0 and 0 stand for the whole range of messages.
Wanted::Wanted(HWND window, UINT first, UINT last) : first(first), last(first || last ? last : ~0u) {
  if (!window) return;
  WindowsHold hold;
  std::vector<Window*> all;
  if (Window* outer = platform::windows().find(window)) collect(*outer, all);
  for (Window* each : all) windows.push_back(each->handle);
  // An empty list would match all windows, so a window that is not found is listed by its handle.
  if (all.empty()) windows.push_back(window);
}

bool Wanted::has(HWND window, UINT message) const {
  return first <= message && message <= last &&
         (windows.empty() || std::ranges::find(windows, window) != windows.end());
}

std::shared_ptr<MessageQueue> MessageQueue::own() {
  DWORD id = GetCurrentThreadId();
  auto lock = lockWaits();
  auto& queue = immortal<Queues>()[id];
  if (!queue) queue = std::make_shared<MessageQueue>();
  return queue;
}

std::shared_ptr<MessageQueue> MessageQueue::of(DWORD threadId) {
  // Only the thread itself creates its queue; for another thread without one the answer is null.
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
    // Set under the lock under which add() checks it, so nothing can come in after the swap and
    // wait for an answer in vain.
    queue->isOver_ = true;
    unanswered.swap(queue->sent_.items);
  }
  forgetWindowsOf(threadId);
  for (auto& message : unanswered) message->answer(0);
}

template <class Item>
bool MessageQueue::add(Inbox<Item>& inbox, const Item& item) {
  auto lock = lockWaits();
  if (isOver_) return false;
  inbox.add(item);
  news_.open();
  return true;
}

bool MessageQueue::send(const std::shared_ptr<SentMessage>& message) {
  return add(sent_, message);
}

bool MessageQueue::post(const MSG& message) {
  return add(posted_, message);
}

bool MessageQueue::put(const screen::Input& input) {
  return add(input_, input);
}

void MessageQueue::wantPaint() {
  auto lock = lockWaits();
  paint_.open();
  news_.open();
}

void MessageQueue::allIsPainted() {
  auto lock = lockWaits();
  paint_.isOpenEnded = false;
}

bool MessageQueue::isAtRest() {
  auto lock = lockWaits();
  return isOver_ || (isResting_ && sent_.items.empty() && posted_.items.empty() && !posted_.isOpenEnded &&
                     input_.items.empty() && !paint_.isOpenEnded);
}

void MessageQueue::serve() {
  for (;;) {
    std::shared_ptr<SentMessage> next;
    {
      auto lock = lockWaits();
      if (sent_.items.empty()) return;
      // Taken out before it runs, and run without the lock: its handler may come back to serve(),
      // which must not find it again.
      next = sent_.items.front();
      sent_.items.pop_front();
    }
    next->answer(next->step());
  }
}

DWORD MessageQueue::sleep(std::span<Waitable* const> objects, const Deadline& deadline, bool isForAll) {
  showPictures();
  // Only a wait that all kinds of news can end counts as rest.
  if (isForAll) {
    auto lock = lockWaits();
    isResting_ = true;
  }
  if (isForAll) screen::tellOfRest();
  DWORD result = Wait(objects, false).run(deadline);
  auto lock = lockWaits();
  isResting_ = false;
  return result;
}

void MessageQueue::waitFor(Latch& answer) {
  // The answer stands first, so WAIT_OBJECT_0 means that it is there, and another result that a
  // sent message wants serving.
  Waitable* objects[] = {&answer, &sent_};
  while (Wait(objects, false).run(Deadline(INFINITE)) != WAIT_OBJECT_0) serve();
}

void MessageQueue::next(MSG& message, const Wanted& wanted) {
  for (;;) {
    {
      auto lock = lockWaits();
      // Closed before looking, not after: what arrives during peek() opens it again, and the sleep
      // ends at once.
      news_.isOpenEnded = false;
    }
    if (peek(message, wanted, true)) return;
    Waitable* news[] = {&news_};
    sleep(news, Deadline(timers.milliseconds(wanted)), true);
  }
}

bool MessageQueue::peek(MSG& message, const Wanted& wanted, bool remove) {
  serve();
  // The order is the rank: posted messages, input, painting, timers. A later source is asked only
  // if the earlier ones have nothing wanted.
  bool isThere = peekPosted(message, wanted, remove) || peekInput(message, wanted, remove) ||
                 peekPaint(message, wanted) || timers.peek(message, wanted, remove);
  if (isThere && remove) last = message;
  return isThere;
}

bool MessageQueue::peekPosted(MSG& message, const Wanted& wanted, bool remove) {
  auto lock = lockWaits();
  auto found = std::ranges::find_if(
      posted_.items, [&](const MSG& posted) { return wanted.has(posted.hwnd, posted.message); });
  if (found != posted_.items.end()) {
    message = *found;
    if (remove) posted_.items.erase(found);
    return true;
  }
  // WM_QUIT comes once no wanted posted message is left, and whatever filter is set.
  if (!posted_.isOpenEnded) return false;
  if (remove) posted_.isOpenEnded = false;
  message = {nullptr, WM_QUIT, static_cast<WPARAM>(exitCode_), 0, GetTickCount(), {}};
  return true;
}

// What is not wanted now stays where it is.
bool MessageQueue::peekInput(MSG& message, const Wanted& wanted, bool remove) {
  for (size_t i = 0;;) {
    screen::Input input;
    {
      auto lock = lockWaits();
      // Of the pointer's way only its end counts.
      auto isMove = [&](size_t at) {
        return at < input_.items.size() && input_.items[at].kind == screen::Input::kMove;
      };
      while (isMove(i) && isMove(i + 1)) input_.items.erase(input_.items.begin() + static_cast<ptrdiff_t>(i));
      if (i >= input_.items.size()) return false;
      // A copy, as messageOf runs without the lock and may call window procedures to find the
      // target.
      input = input_.items[i];
    }
    auto drop = [&] {
      auto lock = lockWaits();
      input_.items.erase(input_.items.begin() + static_cast<ptrdiff_t>(i));
    };
    auto meant = messageOf(input);
    // It is nobody's, or messageOf has already put it into another thread's queue.
    if (!meant) {
      drop();
    } else if (!wanted.has(meant->hwnd, meant->message)) {
      ++i;
    } else if (!remove) {
      message = *meant;
      return true;
    } else {
      // Removed before accept(), whose messages may lead a handler to read this queue again and
      // meet the same input.
      drop();
      message = *meant;
      // When the input is used up, the loop goes on at the same index, where the next one has
      // moved up.
      if (accept(input, message)) return true;
    }
  }
}

// Has no part in removal: the flag stays open until allIsPainted() closes it.
bool MessageQueue::peekPaint(MSG& message, const Wanted& wanted) {
  {
    auto lock = lockWaits();
    if (!paint_.isOpenEnded) return false;
  }
  HWND window = nextUnpainted(wanted);
  if (!window) return false;
  message = {window, WM_PAINT, 0, 0, GetTickCount(), {}};
  return true;
}

DWORD MessageQueue::waitForAny(std::vector<Waitable*> objects, DWORD milliseconds, DWORD kinds) {
  const DWORD count = static_cast<DWORD>(objects.size());
  if (kinds & QS_POSTMESSAGE) objects.push_back(&posted_);
  if (kinds & QS_SENDMESSAGE) objects.push_back(&sent_);
  if (kinds & QS_INPUT) objects.push_back(&input_);
  if (kinds & QS_PAINT) objects.push_back(&paint_);
  // The wait itself does not know the timers, so the next one due shortens the deadline.
  const DWORD timer = kinds & QS_TIMER ? timers.milliseconds(Wanted()) : INFINITE;
  DWORD result =
      sleep(objects, Deadline(std::min(timer, milliseconds)), (kinds & QS_ALLINPUT) == QS_ALLINPUT);
  if (result == WAIT_TIMEOUT)
    return timer != INFINITE && timer <= milliseconds ? WAIT_OBJECT_0 + count : WAIT_TIMEOUT;
  // The queue's own objects follow the caller's and all answer as one. With 2 objects, index 3
  // becomes 2; results beyond the list pass unchanged.
  return result < WAIT_OBJECT_0 + objects.size() ? std::min(result, WAIT_OBJECT_0 + count) : result;
}

void MessageQueue::quit(int exitCode) {
  auto lock = lockWaits();
  // Nothing is queued: peekPosted() makes the message from this code, and a later call replaces
  // it.
  exitCode_ = exitCode;
  posted_.open();
  news_.open();
}

void MessageQueue::forget(HWND window) {
  timers.forget(window);
  auto lock = lockWaits();
  // Input need not be searched, as it is tied to a window only when it is read.
  std::erase_if(posted_.items, [&](const MSG& message) { return message.hwnd == window; });
}

}  // namespace platform
