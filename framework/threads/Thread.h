#pragma once
#include <functional>
#include <memory>

#include "framework/base/Handle.h"
#include "framework/threads/Runnable.h"
#include "framework/threads/ThreadRun.h"

namespace kiv {

/// A thread and its one owner. Every thread of the system is run by one of these, started once; nobody ever
/// kills a thread. What the work raises ends it: the exit code is then the exception's.
///
/// Work that can last, such as reading a device, is a function that looks at its ThreadRun. An owner who
/// cannot wait for it any longer gives the thread up, and the thread ends by itself later; so such a function
/// owns all that it uses, and reaches what is the owner's only through ThreadRun::whileOwned:
///
///     reader_ = std::make_unique<Thread>([pipe](ThreadRun& run) -> DWORD {
///       while (pipe->read(block, run.getStopEvent()) == 0 && !run.isStopping()) ...
///     });
///     reader_->start();
///     ...
///     if (!reader_->stop(3000)) log(... "the reader is still busy");
class Thread {
public:
  using Work = std::function<DWORD(ThreadRun& run)>;

  /// The caller keeps the runnable until the thread has ended.
  explicit Thread(Runnable& runnable);
  explicit Thread(Work work);
  /// Asks the thread to end and waits for that without limit, unless it was given up or is the calling
  /// thread.
  virtual ~Thread();
  Thread(const Thread&) = delete;
  Thread& operator=(const Thread&) = delete;

  // Each raises a Win32Exception when there can be no thread.

  /// Returns once the thread runs.
  void start();
  void launch();
  /// Returns when the thread has ended.
  void startAndWait();

  /// Whether the thread has ended within the time. A thread does not wait for itself.
  bool join(DWORD milliseconds) const;
  /// False while the thread runs.
  bool getExitCode(DWORD& code) const;
  /// False before the start.
  bool getHandle(HANDLE& handle) const;

  /// Wakes the thread from its sleeps and waits.
  void requestStop() { run_->requestStop(); }
  /// Goes on without the thread. When this returns, the thread has ended or will never again touch what
  /// belongs to the owner; what it stands in stays mapped as long as it runs.
  void giveUp();
  /// The three in one: asks the thread to end, waits so long at most, then gives it up. Whether it has ended.
  bool stop(DWORD milliseconds);

private:
  struct Start;
  struct End;

  void create(const char* operation, Event* running);
  static DWORD WINAPI enter(LPVOID start);
  static End perform(std::unique_ptr<Start> start);

  const std::shared_ptr<ThreadRun> run_ = std::make_shared<ThreadRun>();
  Work work_;
  Handle handle_;
  DWORD id_ = 0;
  bool givenUp_ = false;
};

}  // namespace kiv
