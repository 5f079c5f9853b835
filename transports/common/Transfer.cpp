#include "transports/common/Transfer.h"

namespace kiv {

OVERLAPPED* Transfer::prepare() {
  record_ = {};
  record_.hEvent = done_.getHandle();
  return &record_;
}

TransferEnd Transfer::read(HANDLE file, void* buffer, DWORD size, DWORD milliseconds, HANDLE wake) {
  return finish(file, ReadFile(file, buffer, size, nullptr, prepare()), milliseconds, wake);
}

TransferEnd Transfer::write(HANDLE file, const void* bytes, DWORD size, DWORD milliseconds, HANDLE wake) {
  return finish(file, WriteFile(file, bytes, size, nullptr, prepare()), milliseconds, wake);
}

TransferEnd Transfer::finish(HANDLE file, BOOL begun, DWORD milliseconds, HANDLE wake) {
  // One that completes at once sets the event as well.
  if (DWORD code = begun ? ERROR_IO_PENDING : GetLastError(); code != ERROR_IO_PENDING)
    return {TransferEnd::kRefused, code, 0};

  const HANDLE events[] = {done_.getHandle(), wake};
  DWORD waited = WaitForMultipleObjects(wake ? 2 : 1, events, FALSE, milliseconds);
  // Only the thread that began the transfer can take it back in every Windows.
  if (waited != WAIT_OBJECT_0) CancelIo(file);

  DWORD count = 0;
  if (GetOverlappedResult(file, &record_, &count, TRUE))
    return {TransferEnd::kCompleted, ERROR_SUCCESS, count};
  DWORD code = GetLastError();
  if (waited == WAIT_TIMEOUT) return {TransferEnd::kTimedOut, ERROR_SUCCESS, count};
  if (waited == WAIT_OBJECT_0 + 1) return {TransferEnd::kWoken, ERROR_SUCCESS, count};
  return {TransferEnd::kFailed, code, count};
}

}  // namespace kiv
