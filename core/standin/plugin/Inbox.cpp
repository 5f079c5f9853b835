#include "core/standin/plugin/Inbox.h"

#include <typeinfo>

namespace kiv {

Inbox::Inbox(std::shared_ptr<Connectable> connection) {
  reader_->connection = std::move(connection);
  thread_.start();
}

void Inbox::close(DWORD patience) {
  thread_.requestStop();
  reader_->added.set();
  thread_.stop(patience);
  Entry lost;
  while (reader_->take(lost)) lost.done->set();
}

void Inbox::add(Delivery delivery) {
  {
    CriticalSectionLock lock(reader_->lock);
    reader_->last = std::make_shared<Event>();
    reader_->entries.push_back({std::move(delivery), reader_->last});
  }
  reader_->added.set();
}

std::shared_ptr<Event> Inbox::getLast() {
  CriticalSectionLock lock(reader_->lock);
  return reader_->last;
}

bool Inbox::Reader::take(Entry& entry) {
  CriticalSectionLock lock(this->lock);
  if (entries.empty()) return false;
  entry = std::move(entries.front());
  entries.pop_front();
  return true;
}

DWORD Inbox::Reader::run(ThreadRun& run) {
  threadId = GetCurrentThreadId();
  while (!run.isStopping()) {
    for (Entry entry; !run.isStopping() && take(entry); entry.done->set()) deliver(entry.deliver, run);
    if (!run.isStopping()) added.wait(INFINITE);
  }
  return 0;
}

// The device is held in the same step that tells that there still is one. The module where it lives is held
// as well: the thread may have to find its way out when nobody else is left there.
void Inbox::Reader::deliver(const Delivery& delivery, ThreadRun& run) {
  Connectable* device = connection->getSide(0);
  std::shared_ptr<void> hold;
  run.whileOwned([&] {
    hold = device->hold();
    if (hold) run.enterModule(&typeid(*device));
  });
  if (hold) delivery(*device);
}

}  // namespace kiv
