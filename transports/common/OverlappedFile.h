#pragma once
#include <string>

#include "framework/base/Data.h"
#include "transports/common/Transfer.h"

namespace kiv {

/// A pipe of a device that is read and written with a time limit. One thread at a time reads or writes; any
/// other may call cancelIo. The operations answer 0 or a Win32 code: 1460 when the time is over, 995 after a
/// cancelIo.
class OverlappedFile {
public:
  explicit OverlappedFile(std::string path) : path_(std::move(path)) {}

  /// Does nothing for an open file.
  int open();
  /// Answers 6 when it is not open.
  int close();
  /// One transfer of at most so many bytes, which may be empty.
  int read(void* buffer, DWORD size, DWORD& count, DWORD milliseconds);
  /// Writes the unread bytes. The attribute becomes their number, and the status 0, when they were taken.
  int write(Data& data, DWORD milliseconds);
  /// Ends the transfer under way, or the next one when there is none. Does nothing for a closed file.
  void cancelIo();

private:
  int codeOf(const TransferEnd& end) const;

  const std::string path_;
  Handle file_;
  std::atomic<bool> isOpen_ = false;
  Event cancelEvent_{false};
  Transfer transfer_;
};

}  // namespace kiv
