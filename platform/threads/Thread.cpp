#include "platform/threads/Thread.h"

#include <pthread.h>

#include <csetjmp>
#include <cstdio>
#include <cstdlib>

#include "platform/laws/Entry.h"
#include "platform/laws/ThreadEnd.h"

namespace platform {
namespace {

/// A thread's lowest frame, from its start to its end.
struct Base {
  LPTHREAD_START_ROUTINE start;
  LPVOID parameter;
  std::shared_ptr<Thread> thread;
  std::jmp_buf wayOut{};
  DWORD code = 0;
  std::function<void()> lastStep{};
};

thread_local Base* base = nullptr;

void* run(void* given) {
  std::unique_ptr<Base> own(static_cast<Base*>(given));
  base = own.get();
  DWORD id = GetCurrentThreadId();
  own->thread->setId(id);
  if (setjmp(own->wayOut) == 0) own->code = enter(own->start, own->parameter);
  threadEnds(id);
  if (own->lastStep) own->lastStep();
  abandonMutexes(id);
  own->thread->end(own->code);
  return nullptr;
}

/// False when the system has no room for another thread.
bool begin(std::unique_ptr<Base> own) {
  pthread_attr_t attributes;
  pthread_attr_init(&attributes);
  pthread_attr_setdetachstate(&attributes, PTHREAD_CREATE_DETACHED);
  pthread_t thread;
  bool begun = pthread_create(&thread, &attributes, run, own.get()) == 0;
  if (begun) own.release();
  pthread_attr_destroy(&attributes);
  return begun;
}

}  // namespace

void endThread(DWORD code, std::function<void()> lastStep) {
  if (!base) {
    fputs("only a thread that CreateThread has started can end itself\n", stderr);
    abort();
  }
  base->code = code;
  base->lastStep = std::move(lastStep);
  std::longjmp(base->wayOut, 1);
}

}  // namespace platform

using namespace platform;

// The stack size that callers name is a first commitment on Windows: every thread gets the normal stack here.
HANDLE WINAPI CreateThread(LPSECURITY_ATTRIBUTES, SIZE_T, LPTHREAD_START_ROUTINE start, LPVOID parameter,
                           DWORD flags, LPDWORD threadId) {
  if (flags) return fail<HANDLE>(ERROR_NOT_SUPPORTED);
  auto thread = std::make_shared<Thread>();
  HANDLE handle = publish(thread);
  if (!handle) return nullptr;
  if (!begin(std::unique_ptr<Base>(new Base{start, parameter, thread}))) {
    CloseHandle(handle);
    return fail<HANDLE>(ERROR_NOT_ENOUGH_MEMORY);
  }
  if (threadId) *threadId = thread->id();
  return handle;
}

BOOL WINAPI GetExitCodeThread(HANDLE thread, LPDWORD exitCode) {
  return getExitCode(find<Thread>(thread), exitCode);
}

// The product asks for the normal priority only; others would change nothing.
BOOL WINAPI SetThreadPriority(HANDLE thread, int) {
  return find<Thread>(thread) != nullptr;
}
