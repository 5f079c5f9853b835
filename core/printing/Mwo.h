#pragma once
#include <atomic>
#include <deque>
#include <memory>

#include "framework/base/Data.h"
#include "framework/base/Guarded.h"
#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"

namespace kiv {

class Printer;

/// Lets a client go on while the printer takes its data: a writer of its own passes the blocks of a job to
/// Printer::writePrintData, in their order. The writer lives from a job's second block to the job's end.
///
///     print --> | block | block | block | --> writer --> printer
///                 high water mark: who brings more waits for the low one, but only for a while, and is
///                 refused when that did not help
///
/// Each block is taken and written under the lock under which the printer prints.
class Mwo {
public:
  Mwo(Printer& printer, CriticalSection& printLock);
  /// The job must have ended.
  ~Mwo();

  /// A new job. Drops what a late call may have left of the last one.
  void begin();
  /// Queues a copy of the data, and counts it as written. Answers 0, or 122 or 1227 when the queue is full. Without a
  /// writer, and for the first block of all, it is the printer itself that answers.
  int print(Data& data);
  /// From now on to the job's end all data is dropped.
  int purge();
  /// Writes what is left, together with the writer, which then ends. When the printer takes nothing for ten
  /// minutes, and has not said either that it is full, the rest is dropped, and the answer is the last write's code.
  /// It is 1223 when a purge has dropped something. Two threads may call it at once: a client can close the printer
  /// while it waits here, and purge to get it out. He may also have the lock above, since he is told of his job
  /// under it.
  int stop();

private:
  struct Marks {
    DWORD high = 10, low = 5;  // in blocks
  };
  static Guarded<Marks> marks_;  // one setting for all printers

  static void readMarks();
  DWORD getWaitTime() const;
  size_t getQueueSize();

  bool hasWriter();
  /// Answers the queue's new size, or 0 when there is no writer any more.
  size_t append(const Data& data);
  int drain();
  /// The end for a queue that is empty.
  bool close();

  DWORD write(ThreadRun& run);
  bool isOver();
  void writeNext();
  int write(Data& block);
  std::shared_ptr<Data> getFirst();
  /// Does nothing when it has been removed already.
  void remove(const std::shared_ptr<Data>& block);

  Printer& printer_;
  CriticalSection& printLock_;  // who removes blocks has it

  CriticalSection queueLock_;
  std::deque<std::shared_ptr<Data>> queue_ GUARDED_BY(queueLock_);
  bool isOpen_ GUARDED_BY(queueLock_) = false;  // a job may queue
  std::unique_ptr<Thread> writer_;

  Event wakeEvent_;     // the writer may begin; never reset, so only a printer's first job waits for it
  Event added_{false};  // to an empty queue
  Event low_;           // the queue is down to the low mark
  std::atomic<bool> wakeArmed_ = true;
  std::atomic<bool> firstWrite_ = true;
  std::atomic<bool> purging_ = false;
  std::atomic<bool> isCut_ = false;        // by a purge, since the job's begin
  std::atomic<DWORD> lastWriteMs_ = 1000;  // how long the printer took for a block
  std::atomic<int> lastCode_ = 0;          // what it answered
  std::atomic<DWORD> progress_ = 0;        // changes whenever it takes something
};

}  // namespace kiv
