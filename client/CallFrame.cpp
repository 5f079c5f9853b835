/*
 * Runs a call's work on a new thread and turns exceptions into codes.
 */
#include "client/CallFrame.h"

#include "framework/threads/Thread.h"

namespace kiv {

LONG runOnWorker(const char* call, const std::function<LONG()>& work) {
  LONG code = ERROR_SUCCESS;
  try {
    Thread worker([&](ThreadRun&) -> DWORD {
      // Caught on this thread, since an exception cannot cross to the handler in the caller's.
      try {
        code = work();
      } catch (...) {
        code = caughtCode();
        logException(getWorkerName(call, WorkerLine::kException), code);
      }
      return 0;
    });
    worker.startAndWait();
  } catch (...) {
    code = caughtCode();
    logMissingWorker(call, code);
  }
  return code;
}

}  // namespace kiv
