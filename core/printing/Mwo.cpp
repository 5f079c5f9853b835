#include "core/printing/Mwo.h"

#include <algorithm>

#include "core/printing/Printer.h"
#include "framework/devices/FullPrinter.h"
#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"

namespace kiv {
namespace {

constexpr DWORD kLongestWait = 5000;
constexpr DWORD kPatience = 10 * 60 * 1000;
constexpr size_t kHeadStart = 5;  // blocks

}  // namespace

Guarded<Mwo::Marks> Mwo::marks_;

Mwo::Mwo(Printer& printer, CriticalSection& printLock) : printer_(printer), printLock_(printLock) {
  readMarks();
}

Mwo::~Mwo() {
  purging_ = true;
  wakeEvent_.set();
  drain();
}

void Mwo::readMarks() {
  const Marks now = marks_.get(), first;
  Marks marks{limitSetting(readSetting("MwoBufferHwm", now.high), first.high),
              limitSetting(readSetting("MwoBufferLwm", now.low), first.low)};
  if (marks.high > marks.low) marks_.set(marks);
}

/// About as long as the printer needs from one mark to the other. It is a guess, and the first one is 5 seconds: so
/// nobody waits on when the low mark is reached.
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
  purging_ = isCut_ = false;  // a cancel may have come when the last job had left the queue already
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
    low_.wait(std::max(getWaitTime(), kFullPause));
    if (size_t size = getQueueSize(); size > high) {
      data.setAttribute(0);
      log(category::kServer, kLogDetail,
          [&] { return StringBuilder("Mwo::print() buffers are full, buffers=") << size; });
      return lastCode_ == ERROR_ADDRESS_ALREADY_ASSOCIATED ? lastCode_.load()
                                                           : int{ERROR_INSUFFICIENT_BUFFER};
    }
  }
  size_t size = append(data);
  // The job has ended in the meantime. What has to be said to that, the printer's state knows.
  if (size == 0) return printer_.writePrintData(data);
  if (size > high) {
    DWORD wait = getWaitTime();
    log(category::kServer, kLogDetail,
        [&] { return StringBuilder("Mwo::print() wait(mS)=") << wait << " queueSize=" << size; });
    low_.wait(wait);
  }
  if (size % kHeadStart == 0 && wakeArmed_.exchange(false)) wakeEvent_.set();
  data.setAttribute(static_cast<int>(data.size()));
  data.consume(data.size(), false);
  return ERROR_SUCCESS;
}

bool Mwo::hasWriter() {
  CriticalSectionLock lock(queueLock_);
  if (!isOpen_ || writer_) return writer_ != nullptr;
  guard([this] {
    // It may be the last one to use the printer.
    auto writer =
        std::make_unique<Thread>([this, held = printer_.hold()](ThreadRun& run) { return write(run); });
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
  if (queue_.size() > marks_.get().low) low_.reset();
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
  int code = drain();
  purging_ = false;
  if (code == ERROR_SUCCESS && isCut_) code = ERROR_CANCELLED;
  return trace.result(code);
}

int Mwo::drain() {
  int code = ERROR_SUCCESS;
  DWORD progress = progress_, since = GetTickCount();
  while (!close()) {
    writeNext();
    // One that says that it is full is there, and may be without paper for hours.
    if (progress != progress_ || lastCode_ == ERROR_INSUFFICIENT_BUFFER) {
      progress = progress_;
      since = GetTickCount();
    } else if (!purging_ && GetTickCount() - since >= kPatience) {
      code = lastCode_ ? lastCode_.load() : ERROR_TIMEOUT;
      purging_ = true;
    }
  }
  return code;
}

// Who closes may have the lock that the writer waits for. Once given up, a writer keeps its module until it has ended.
bool Mwo::close() {
  std::unique_ptr<Thread> writer;
  {
    CriticalSectionLock lock(queueLock_);
    if (!queue_.empty()) return false;
    isOpen_ = false;
    writer = std::move(writer_);
    added_.set();
  }
  if (writer) writer->stop(0);
  return true;
}

DWORD Mwo::write(ThreadRun& run) {
  TraceScope trace(category::kServer, "Mwo::write()");
  while (!run.isStopping() && !isOver()) {
    if (!wakeEvent_.wait(3000)) wakeEvent_.set();
    if (getQueueSize() == 0)
      added_.wait(75);
    else
      writeNext();
  }
  return ERROR_SUCCESS;
}

bool Mwo::isOver() {
  CriticalSectionLock lock(queueLock_);
  return !isOpen_ && queue_.empty();
}

/// Whoever has the printer takes the next block. So a client may end his job when he is told something, while
/// the writer waits for that very lock.
void Mwo::writeNext() {
  int code = ERROR_SUCCESS;
  {
    CriticalSectionLock lock(printLock_);
    std::shared_ptr<Data> block = getFirst();
    if (!block) return;
    const bool isDropped = purging_;
    if (isDropped) {
      log(category::kServer, kLogDetail, "Mwo::write() purged a buffer");
      isCut_ = isCut_ || block->size() > 0;
    } else {
      code = write(*block);
    }
    if (isDropped || block->size() == 0) remove(block);
  }
  if (code == ERROR_SUCCESS) return;
  log(category::kServer, kLogDetail, [&] {
    return StringBuilder("Mwo::writeData() Printer::writePrintData() failed") << " errorCode=" << code;
  });
  Sleep(code == ERROR_INSUFFICIENT_BUFFER ? kRefusalPause : 1000);
}

int Mwo::write(Data& block) {
  const size_t size = block.size();
  if (size == 0) return ERROR_SUCCESS;  // the client was told of it, and he is here again
  const DWORD start = GetTickCount();
  int code = guard([&] { return printer_.writePrintData(block); });
  lastCode_ = code;
  if (block.size() < size) ++progress_;
  // A printer that takes its data in no time must not get a wait of no time, or blocks are refused.
  if (code == ERROR_SUCCESS) lastWriteMs_ = std::max<DWORD>(GetTickCount() - start, 1);
  return code;
}

std::shared_ptr<Data> Mwo::getFirst() {
  CriticalSectionLock lock(queueLock_);
  return queue_.empty() ? nullptr : queue_.front();
}

void Mwo::remove(const std::shared_ptr<Data>& block) {
  CriticalSectionLock lock(queueLock_);
  if (!queue_.empty() && queue_.front() == block) queue_.pop_front();
  if (queue_.size() <= marks_.get().low) low_.set();
}

}  // namespace kiv
