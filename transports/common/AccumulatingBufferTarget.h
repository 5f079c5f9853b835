#pragma once
#include <memory>
#include <vector>

#include "framework/base/CriticalSection.h"
#include "framework/base/Data.h"
#include "framework/threads/Mutex.h"
#include "transports/common/Reader.h"

namespace kiv {

/// Gathers the many small pieces of scan data, so that they go on as a few large ones: when the buffer is full,
/// and from a thread of its own when nothing has come for a while, for a page's end must not wait.
class AccumulatingBufferTarget {
public:
  AccumulatingBufferTarget(size_t capacity, DWORD flushInterval);
  /// What is still in the buffer is lost.
  virtual ~AccumulatingBufferTarget() = default;
  AccumulatingBufferTarget(const AccumulatingBufferTarget&) = delete;
  AccumulatingBufferTarget& operator=(const AccumulatingBufferTarget&) = delete;

  /// Answers 0, and the size as the data's attribute; or 122 for more than the buffer can ever hold, of which it
  /// takes nothing. Nothing is consumed.
  int doWrite(Data& data);
  /// Hands on what there is. Answers false when another thread is about that, and is not ready in time.
  bool flush(DWORD patience = INFINITE);

  /// The thread brings data up from this component, which the target belongs to. When there can be no thread,
  /// only a full buffer is handed on.
  void startMonitorThread(Connectable& component);
  void stopMonitorThread();

protected:
  /// Where the bytes go, on one thread at a time.
  virtual void doFlush(Data& gathered) = 0;

private:
  bool append(const Data& data);
  Data take();
  bool isQuiet();

  const size_t capacity_;
  const DWORD flushInterval_;
  Mutex turn_{false};  // held while data is handed on, since it has an order; so clients may hold it up
  CriticalSection lock_;
  std::vector<unsigned char> buffer_ GUARDED_BY(lock_);
  DWORD lastWrite_ GUARDED_BY(lock_) = 0;
  std::unique_ptr<Reader> monitor_;  // belongs to those who open and close
};

}  // namespace kiv
