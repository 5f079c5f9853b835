#include "platform/threads/Thread.h"

#include <csetjmp>
#include <cstdio>
#include <cstdlib>

#include "platform/base/Entry.h"
#include "platform/base/ThreadEnd.h"
#include "platform/threads/Carrier.h"

namespace platform {
namespace {

/// A thread's lowest frame, from its start to its end.
struct Base {
  std::jmp_buf wayOut{};
  DWORD code = 0;
  std::function<void()> lastStep{};
};

thread_local Base* base = nullptr;

DWORD run(LPTHREAD_START_ROUTINE start, LPVOID parameter) {
  const auto own = std::make_unique<Base>();  // what changes in a frame is lost by a jump into it
  base = own.get();
  SetLastError(ERROR_SUCCESS);
  if (setjmp(own->wayOut) == 0) own->code = enter(start, parameter);
  DWORD id = GetCurrentThreadId();
  threadEnds(id);
  if (own->lastStep) own->lastStep();
  abandonMutexes(id);
  return own->code;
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
  if (!carry(thread, [=] { return run(start, parameter); })) {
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
