#pragma once
#include <vector>

#include "framework/base/CriticalSection.h"
#include "framework/threads/Thread.h"

namespace kiv {

/// Gathers the data of one print job, for the spooler writes small pieces and each call to the host crosses
/// processes. The data goes on when the buffer is full, when nothing has come for 5 seconds, and at the job's
/// end. Operations answer the host's code.
class PrintBuffer {
public:
  PrintBuffer(LONG clientId, DWORD handle);
  /// Drops what still waits.
  ~PrintBuffer();

  /// `written` tells how much was taken, also when it fails.
  int append(const BYTE* data, LONG size, LONG& written);
  /// Sends the rest, for as long as the host takes any, or says for no more than 10 minutes that it is full.
  /// Whatever the answer, nothing waits any more.
  int finish();

  /// Starts the next job on the same device, and answers its code. Nothing is sent meanwhile, and after a start
  /// nothing waits any more: it would become the beginning of the new document.
  int makeWayFor(const std::function<int()>& start);

private:
  static constexpr size_t kCapacity = 0x20000;

  int store(const BYTE* data, size_t size, size_t& stored);
  int send() NEEDS_LOCK(lock_);
  int flush(ThreadRun& run);
  DWORD monitor(ThreadRun& run);

  const LONG clientId_;
  const DWORD handle_;
  CriticalSection lock_;  // guards the data, and is held while it is sent: the bytes have their order
  std::vector<BYTE> waiting_ GUARDED_BY(lock_);
  DWORD lastAppend_ GUARDED_BY(lock_) = 0;
  std::unique_ptr<Thread> monitor_;
};

}  // namespace kiv
