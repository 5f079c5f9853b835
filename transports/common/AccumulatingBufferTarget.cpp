#include "transports/common/AccumulatingBufferTarget.h"

#include "framework/threads/MutexLock.h"

namespace kiv {

AccumulatingBufferTarget::AccumulatingBufferTarget(size_t capacity, DWORD flushInterval)
    : capacity_(capacity), flushInterval_(flushInterval) {
  buffer_.reserve(capacity);
}

int AccumulatingBufferTarget::doWrite(Data& data) {
  if (data.size() == 0) return ERROR_SUCCESS;
  if (data.size() > capacity_) {
    log(category::kShared, kLogError, [&] {
      return StringBuilder("AccumulatingBufferTarget::doWrite: Discarding data data size=")
             << data.size() << " max allowed size=" << capacity_ << ".";
    });
    return ERROR_INSUFFICIENT_BUFFER;
  }
  while (!append(data)) flush();
  data.setAttribute(static_cast<int>(data.size()));
  return ERROR_SUCCESS;
}

bool AccumulatingBufferTarget::append(const Data& data) {
  CriticalSectionLock lock(lock_);
  if (buffer_.size() + data.size() > capacity_) return false;
  buffer_.insert(buffer_.end(), data.data(), data.data() + data.size());
  lastWrite_ = GetTickCount();
  return true;
}

// The bytes are taken out first: a client that is given them may close the connection, which flushes as well.
bool AccumulatingBufferTarget::flush(DWORD patience) {
  MutexLock turn(turn_, patience);
  if (!turn.isLocked()) return false;
  Data gathered = take();
  if (gathered.size() > 0) doFlush(gathered);
  return true;
}

Data AccumulatingBufferTarget::take() {
  CriticalSectionLock lock(lock_);
  Data gathered(buffer_.data(), buffer_.size());
  buffer_.clear();
  return gathered;
}

bool AccumulatingBufferTarget::isQuiet() {
  CriticalSectionLock lock(lock_);
  return !buffer_.empty() && GetTickCount() - lastWrite_ >= flushInterval_;
}

void AccumulatingBufferTarget::startMonitorThread(Connectable& component) {
  stopMonitorThread();
  monitor_ = std::make_unique<Reader>(component, category::kUtility,
                                      [this, interval = flushInterval_](ReaderRun& run) {
                                        while (run.sleep(interval)) {
                                          bool isDue = false;
                                          run.whileOwned([&] { isDue = isQuiet(); });
                                          if (isDue) run.deliver([this](Connectable&) { flush(); });
                                        }
                                      });
  try {
    monitor_->start();
  } catch (const Win32Exception& raised) {
    monitor_.reset();
    log(category::kUtility, kLogError, [&] {
      return StringBuilder(
                 "AccumulatingBufferTarget::startMonitorThread: Exception caught,  could result in ")
             << "rc=261,useMonitorThread_ set to false, " << raised.toString();
    });
  }
}

void AccumulatingBufferTarget::stopMonitorThread() {
  TraceScope trace(category::kUtility, "AccumulatingBufferTarget::stopMonitorThread: ");
  if (monitor_ && !monitor_->stop(2 * flushInterval_ + 1000)) {
    log(category::kUtility, kLogError, [] {
      return StringBuilder(
                 "AccumulatingBufferTarget::stopMonitorThread: error in API TerminateThread, lastErr=")
             << int{ERROR_TIMEOUT} << " resources lost :-(.";
    });
  }
  monitor_.reset();
}

}  // namespace kiv
