#include "core/Mwo.h"

#include <algorithm>

#include "core/Printer.h"
#include "framework/Logger.h"
#include "framework/Setting.h"

namespace kiv {
namespace {

constexpr DWORD kLongestWait = 5000;
constexpr DWORD kPatience = 10 * 60 * 1000;
constexpr size_t kHeadStart = 5;  // blocks

}  // namespace

Guarded<Mwo::Marks> Mwo::marks_;

Mwo::Mwo(Printer& printer) : printer_(printer) {
  readMarks();
}

Mwo::~Mwo() {
  purging_ = true;
  wakeEvent_.set();
  while (!close()) emptied_.wait(100);
}

void Mwo::readMarks() {
  Marks now = marks_.get();
  Marks marks{readSetting("MwoBufferHwm", now.high), readSetting("MwoBufferLwm", now.low)};
  if (marks.high > marks.low) marks_.set(marks);
}

/// About as long as the printer needs from one mark to the other.
DWORD Mwo::getWaitTime() const {
  Marks marks = marks_.get();
  uint64_t time = uint64_t{marks.high - marks.low} * lastWriteMs_;
  return static_cast<DWORD>(std::min<uint64_t>(time, kLongestWait));
}

size_t Mwo::getQueueSize() {
  CriticalSectionLock lock(queueLock_);
  return queue_.size();
}

void Mwo::begin() {
  if (getQueueSize() > 0) {
    purge();
    stop();
  }
  purging_ = false;  // a cancel may have come when the last job had left the queue already
  CriticalSectionLock lock(queueLock_);
  isOpen_ = true;
}

int Mwo::print(Data& data) {
  if (firstWrite_.exchange(false)) return printer_.writePrintData(data);
  if (!hasWriter()) {
    log(category::kServer, kLogDetail, "Mwo::print() thread is not running");
    return printer_.writePrintData(data);
  }
  const DWORD high = marks_.get().high;
  if (getQueueSize() > high) {
    Sleep(getWaitTime());
    if (size_t size = getQueueSize(); size > high) {
      data.setAttribute(0);
      log(category::kServer, kLogDetail,
          [&] { return StringBuilder("Mwo::print() buffers are full, buffers=") << size; });
      return ERROR_INSUFFICIENT_BUFFER;
    }
  }
  size_t size = append(data);
  // The job has ended in the meantime. What has to be said to that, the printer's state knows.
  if (size == 0) return printer_.writePrintData(data);
  if (size > high) {
    DWORD wait = getWaitTime();
    log(category::kServer, kLogDetail,
        [&] { return StringBuilder("Mwo::print() wait(mS)=") << wait << " queueSize=" << size; });
    Sleep(wait);
  }
  if (size % kHeadStart == 0 && wakeArmed_.exchange(false)) wakeEvent_.set();
  data.setAttribute(static_cast<int>(data.size()));
  data.consume(data.size(), false);
  return ERROR_SUCCESS;
}

bool Mwo::hasWriter() {
  CriticalSectionLock lock(queueLock_);
  if (!isOpen_ || writer_) return writer_ != nullptr;
  // A client has begun this job when the last one's writer told him something. That thread has the printer's
  // lock until he returns, so another writer could not help him.
  if (isWriter()) return false;
  guard([this] {
    // The client may also close the printer there, and the writer's thread is the last one to use it.
    auto writer =
        std::make_unique<Thread>([this, held = printer_.hold()](ThreadRun& run) { return this->run(run); });
    writer->launch();
    writer_ = std::move(writer);
  });
  return writer_ != nullptr;
}

size_t Mwo::append(const Data& data) {
  CriticalSectionLock lock(queueLock_);
  if (!writer_) return 0;
  queue_.push_back(std::make_shared<Data>(data));
  if (queue_.size() == 1) added_.set();
  return queue_.size();
}

int Mwo::purge() {
  TraceScope trace(category::kServer, "Mwo::purge()");
  purging_ = true;
  return trace.result(ERROR_SUCCESS);
}

int Mwo::stop() {
  TraceScope trace(category::kServer,
                   [this] { return StringBuilder("Mwo::stop() handle=") << printer_.getHandle(); });
  trace.log([this] { return StringBuilder(" list size=") << getQueueSize(); });
  wakeEvent_.set();
  if (isWriter()) return trace.result(drain());  // whoever has the lock may wait for this very thread
  CriticalSectionLock lock(stopLock_);
  int code = drain();
  purging_ = false;
  return trace.result(code);
}

int Mwo::drain() {
  int code = ERROR_SUCCESS;
  DWORD progress = progress_, since = GetTickCount();
  while (!close()) {
    if (isWriter())
      writeNext();
    else
      emptied_.wait(100);
    if (progress != progress_) {
      progress = progress_;
      since = GetTickCount();
    } else if (!purging_ && GetTickCount() - since >= kPatience) {
      code = lastCode_ ? lastCode_.load() : ERROR_TIMEOUT;
      purging_ = true;
    }
  }
  return code;
}

bool Mwo::close() {
  std::unique_ptr<Thread> writer;  // waits for the thread, after the lock
  CriticalSectionLock lock(queueLock_);
  if (!queue_.empty()) return false;
  isOpen_ = false;
  writer = std::move(writer_);
  added_.set();
  return true;
}

DWORD Mwo::run(ThreadRun& run) {
  TraceScope trace(category::kServer, "Mwo::write()");
  writerId_ = GetCurrentThreadId();
  while (!run.isStopping() && !isOver()) {
    if (!wakeEvent_.wait(3000)) wakeEvent_.set();
    writeNext();
  }
  DWORD own = GetCurrentThreadId();
  writerId_.compare_exchange_strong(own, 0);
  return ERROR_SUCCESS;
}

bool Mwo::isOver() {
  CriticalSectionLock lock(queueLock_);
  return !isOpen_ && queue_.empty();
}

void Mwo::writeNext() {
  std::shared_ptr<Data> block = getFirst();
  if (!block) {
    added_.wait(75);
  } else if (purging_) {
    remove(block);
    log(category::kServer, kLogDetail, "Mwo::write() purged a buffer");
  } else {
    write(block);
  }
}

void Mwo::write(const std::shared_ptr<Data>& block) {
  const size_t size = block->size();
  const DWORD start = GetTickCount();
  // Nothing is left of a block when the client ends his job as soon as he is told that it was written.
  int code = size == 0 ? ERROR_SUCCESS : guard([&] { return printer_.writePrintData(*block); });
  lastCode_ = code;
  if (block->size() < size) ++progress_;
  if (block->size() == 0) remove(block);
  if (code == ERROR_SUCCESS) {
    // A printer that takes its data in no time must not get a wait of no time, or blocks are refused.
    lastWriteMs_ = std::max<DWORD>(GetTickCount() - start, 1);
    return;
  }
  log(category::kServer, kLogDetail, [&] {
    return StringBuilder("Mwo::writeData() Printer::writePrintData() failed") << " errorCode=" << code;
  });
  Sleep(1000);
}

std::shared_ptr<Data> Mwo::getFirst() {
  CriticalSectionLock lock(queueLock_);
  return queue_.empty() ? nullptr : queue_.front();
}

void Mwo::remove(const std::shared_ptr<Data>& block) {
  CriticalSectionLock lock(queueLock_);
  if (queue_.empty() || queue_.front() != block) return;
  queue_.pop_front();
  if (queue_.empty()) emptied_.set();
}

}  // namespace kiv
