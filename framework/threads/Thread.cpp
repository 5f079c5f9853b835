#include "framework/threads/Thread.h"

#include "framework/base/Exception.h"

namespace kiv {
namespace {

// Only the first part of the stack to be committed; the system gives a thread all it needs.
constexpr SIZE_T kStackSize = 4096;

}  // namespace

struct Thread::Start {
  std::shared_ptr<ThreadRun> run;
  Work work;
  Event* running;  // on the starting thread's stack, and gone as soon as it is set
};

struct Thread::End {
  DWORD code;
  HMODULE module;  // to be given back in the step that ends the thread; null when nobody gave it up
};

Thread::Thread(Runnable& runnable) : Thread([&runnable](ThreadRun&) { return runnable.run(); }) {}

Thread::Thread(Work work) : work_(std::move(work)) {}

Thread::~Thread() {
  if (!handle_ || givenUp_) return;
  guard([&] { requestStop(); });
  if (!join(INFINITE)) giveUp();
}

void Thread::start() {
  Event running;
  create("Thread::start()", &running);
  running.wait(INFINITE);
}

void Thread::launch() {
  create("Thread::launch()", nullptr);
}

void Thread::startAndWait() {
  create("Thread::startAndWait()", nullptr);
  join(INFINITE);
}

void Thread::create(const char* operation, Event* running) {
  auto run = run_;  // the thread may destroy this object before the lock below is left
  auto start = std::make_unique<Start>(Start{run, std::move(work_), running});
  CriticalSectionLock lock(run->lock_);
  handle_ = Handle(CreateThread(nullptr, kStackSize, enter, start.get(), 0, &id_));
  if (!handle_) throw Win32Exception(operation, GetLastError());
  start.release();  // the thread owns it now
}

DWORD WINAPI Thread::enter(LPVOID start) {
  End end = perform(std::unique_ptr<Start>(static_cast<Start*>(start)));
  // Nothing with a destructor may live here: the module can be gone before it would run.
  if (end.module) FreeLibraryAndExitThread(end.module, end.code);
  return end.code;
}

Thread::End Thread::perform(std::unique_ptr<Start> start) {
  ThreadRun& run = *start->run;
  { CriticalSectionLock created(run.lock_); }  // until the owner knows its thread
  if (start->running) start->running->set();
  DWORD code = guard([&] { return start->work(run); });
  start->work = nullptr;  // perhaps the last owner of all that it used, even of the Thread
  ThreadRun::Kept kept = run.finish();
  if (kept.entered) FreeLibrary(kept.entered);
  return {code, kept.own};
}

bool Thread::join(DWORD milliseconds) const {
  if (!handle_) return false;
  // Not simply false for the thread itself: once it has ended, its id may be another thread's.
  if (GetCurrentThreadId() == id_) milliseconds = 0;
  DWORD result = WaitForSingleObject(handle_.get(), milliseconds);
  return result == WAIT_OBJECT_0 || result == WAIT_ABANDONED;
}

bool Thread::getExitCode(DWORD& code) const {
  return handle_ && GetExitCodeThread(handle_.get(), &code) && code != STILL_ACTIVE;
}

bool Thread::getHandle(HANDLE& handle) const {
  if (handle_) handle = handle_.get();
  return static_cast<bool>(handle_);
}

void Thread::giveUp() {
  if (!handle_) return;
  givenUp_ = run_->giveUp();
  if (!givenUp_) join(INFINITE);
}

bool Thread::stop(DWORD milliseconds) {
  if (!handle_) return true;
  requestStop();
  if (!join(milliseconds)) giveUp();
  return !givenUp_;
}

}  // namespace kiv
