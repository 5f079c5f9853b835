#pragma once
#include <deque>

#include "framework/devices/Connectable.h"
#include "framework/threads/Thread.h"

namespace kiv {

/// What a device does by itself from one open of its connection to the close, and the thread that tells the
/// component above.
class Inbox {
public:
  using Delivery = std::function<void(Connectable& device)>;

  explicit Inbox(std::shared_ptr<Connectable> connection);

  /// Ends the thread, or goes on without it when it is still delivering after that time.
  void close(DWORD patience);
  void add(Delivery delivery);
  /// Set when the last one until now has been delivered, or will never be; null when there was none.
  std::shared_ptr<Event> getLast();
  /// Whether the calling thread is the one that delivers.
  bool isReader() const { return reader_->threadId == GetCurrentThreadId(); }

private:
  struct Entry {
    Delivery deliver;
    std::shared_ptr<Event> done;
  };
  /// The thread's, which may outlive the inbox.
  struct Reader {
    std::shared_ptr<Connectable> connection;
    std::atomic<DWORD> threadId = 0;
    Event added{false};
    CriticalSection lock;
    std::deque<Entry> entries GUARDED_BY(lock);
    std::shared_ptr<Event> last GUARDED_BY(lock);

    bool take(Entry& entry);
    DWORD run(ThreadRun& run);
    void deliver(const Delivery& delivery, ThreadRun& run);
  };

  const std::shared_ptr<Reader> reader_ = std::make_shared<Reader>();
  Thread thread_{[reader = reader_](ThreadRun& run) { return reader->run(run); }};
};

}  // namespace kiv
