#pragma once
// Messages: each thread that has windows or waits for answers has a queue. All of a queue is guarded by the wait lock,
// for threads wait for messages as they do for any other object.
//
// A thread takes what is there in this order: sent, posted, WM_QUIT, input, WM_PAINT, WM_TIMER. The last two are never
// stored: they are made when the thread asks and has nothing else to do.

#include <atomic>
#include <deque>
#include <functional>
#include <memory>
#include <span>

#include "platform/base/Waitable.h"
#include "platform/gui/screen/Screen.h"
#include "platform/gui/windows/Timers.h"

namespace platform {

/// Something that another thread wants to be done here, and the wait for its result.
struct SentMessage : Latch {
  std::function<LRESULT()> step;
  LRESULT result = 0;

  explicit SentMessage(std::function<LRESULT()> step) : step(std::move(step)) {}
  void answer(LRESULT value) {
    result = value;
    open();
  }
};

/// Which messages a thread asks for.
struct Wanted {
  std::vector<HWND> windows;  // none: all
  UINT first = 0, last = ~0u;

  Wanted() = default;
  /// For a window and all that lies in it. 0 and 0 are all messages.
  Wanted(HWND window, UINT first, UINT last);
  bool has(HWND window, UINT message) const;
};

class MessageQueue {
public:
  /// Of the calling thread; made when missing.
  static std::shared_ptr<MessageQueue> own();
  /// Null when that thread has none.
  static std::shared_ptr<MessageQueue> of(DWORD threadId);

  // For any thread. False when the queue's thread has ended.
  bool send(const std::shared_ptr<SentMessage>& message);
  bool post(const MSG& message);
  bool put(const screen::Input& input);
  /// A window of the thread is unpainted.
  void wantPaint();
  void allIsPainted();
  /// It waits for messages of any kind, and there is none.
  bool isAtRest();
  /// What it works on, for who waits for its rest in vain: the message that has not returned yet, in the lower half,
  /// and above it the window.
  std::atomic<uint64_t> work = 0;

  // For the queue's thread:

  /// Waits for an answer and serves others meanwhile.
  void waitFor(Latch& answer);
  /// Waits for the next message; WM_QUIT when the thread shall quit instead.
  void next(MSG& message, const Wanted& wanted);
  /// The same, if there is one now.
  bool peek(MSG& message, const Wanted& wanted, bool remove);
  /// Until one of the objects is signalled; or a message of one of these kinds (QS_) waits, which counts as the object
  /// behind the last.
  DWORD waitForAny(std::vector<Waitable*> objects, DWORD milliseconds, DWORD kinds);
  void quit(int exitCode);
  /// Drops what was posted to a window, and its timers.
  void forget(HWND window);

  Timers timers;  // the thread's alone
  MSG last{};     // that it has taken; likewise

private:
  template <class Item>
  struct Inbox : Waitable {
    std::deque<Item> items;
    bool isOpenEnded = false;  // signalled although there is nothing: the thread shall quit, or paint

    void add(const Item& item) {
      items.push_back(item);
      serveWaiters();
    }
    void open() {
      isOpenEnded = true;
      serveWaiters();
    }
    bool isSignalled(DWORD) const override { return isOpenEnded || !items.empty(); }
    DWORD take(DWORD) override { return WAIT_OBJECT_0; }
  };
  struct Nothing {};

  static void end(DWORD threadId);
  template <class Item>
  bool add(Inbox<Item>& inbox, const Item& item);
  void serve();
  bool peekPosted(MSG& message, const Wanted& wanted, bool remove);
  bool peekInput(MSG& message, const Wanted& wanted, bool remove);
  bool peekPaint(MSG& message, const Wanted& wanted);
  DWORD sleep(std::span<Waitable* const> objects, const Deadline& deadline, bool isForAll);

  Inbox<std::shared_ptr<SentMessage>> sent_;
  Inbox<MSG> posted_;
  Inbox<screen::Input> input_;
  Inbox<Nothing> paint_;
  Inbox<Nothing> news_;  // something has come since the thread last looked; it may not be what it wants
  int exitCode_ = 0;
  bool isOver_ = false;
  bool isResting_ = false;

  friend struct QueueEnd;
};

}  // namespace platform
