#pragma once
#include "framework/threads/Event.h"

namespace kiv {

/// How a read or write of a device ended. The count is what went through, also when it was only a part.
struct TransferEnd {
  enum Way {
    kRefused,    // it never began
    kCompleted,  // by the device, or before it could be taken back
    kFailed,     // by the device
    kTimedOut,
    kWoken,
  };

  Way way;
  DWORD code;  // why it was refused or failed, else 0
  DWORD count;

  bool isCompleted() const { return way == kCompleted; }
};

/// Reads and writes files that were opened for overlapped calls, one transfer at a time, so that each can end
/// early. When an operation answers, the transfer is over: nothing touches its buffer any more.
class Transfer {
public:
  /// Setting `wake`, an event that resets itself, ends the wait; one that was set before ends it at once. Data
  /// that is there by then counts all the same.
  TransferEnd read(HANDLE file, void* buffer, DWORD size, DWORD milliseconds, HANDLE wake = nullptr);
  TransferEnd write(HANDLE file, const void* bytes, DWORD size, DWORD milliseconds, HANDLE wake = nullptr);

private:
  TransferEnd finish(HANDLE file, BOOL begun, DWORD milliseconds, HANDLE wake);
  OVERLAPPED* prepare();

  Event done_{false};
  OVERLAPPED record_{};
};

}  // namespace kiv
