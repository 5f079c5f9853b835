#pragma once
// Messages, and with them this room: each thread that has windows or waits for answers has a queue. All of a queue is
// guarded by the wait lock, for threads wait for messages as they do for any other object.

#include <deque>
#include <memory>

#include "platform/base/Waitable.h"
#include "platform/include/winuser.h"

namespace platform {

struct Window;

/// A sent message, and the wait for its result.
struct SentMessage : Latch {
  std::shared_ptr<Window> window;
  UINT message;
  WPARAM wParam;
  LPARAM lParam;
  LRESULT result = 0;

  SentMessage(std::shared_ptr<Window> window, UINT message, WPARAM wParam, LPARAM lParam)
      : window(std::move(window)), message(message), wParam(wParam), lParam(lParam) {}
  void answer(LRESULT value) {
    result = value;
    open();
  }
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

  // For the queue's thread:

  /// Waits for an answer and serves others meanwhile.
  void waitFor(Latch& answer);
  /// The next posted message, WM_QUIT when the thread shall quit instead.
  void next(MSG& message);
  /// The same, if there is one now.
  bool peek(MSG& message, bool remove = true);
  /// Until one of the objects is signalled; or a message waits, which counts as the object behind the last.
  DWORD waitForAny(std::vector<Waitable*> objects, const Deadline& deadline);
  void quit(int exitCode);
  /// Drops what was posted to a window.
  void forget(HWND window);

private:
  template <class Item>
  struct Inbox : Waitable {
    std::deque<Item> items;
    bool isOpenEnded = false;  // signalled although there is nothing: the thread shall quit

    void add(const Item& item) {
      items.push_back(item);
      serveWaiters();
    }
    bool isSignalled(DWORD) const override { return isOpenEnded || !items.empty(); }
    DWORD take(DWORD) override { return WAIT_OBJECT_0; }
  };

  static void end(DWORD threadId);
  void serve();

  Inbox<std::shared_ptr<SentMessage>> sent_;
  Inbox<MSG> posted_;
  int exitCode_ = 0;
  bool isOver_ = false;

  friend struct QueueEnd;
};

}  // namespace platform
