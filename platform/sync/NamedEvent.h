#pragma once
#include <mutex>

#include "platform/sync/Event.h"
#include "platform/sync/NamedFile.h"

namespace platform {

/// An event whose state lies in its file: `state` is 1 while it is signalled, `futex` counts how often it was
/// set. Threads wait for it in the kernel, which tells the setting one how many it has freed: a killed waiter
/// takes no signal with it.
class NamedEvent : public Event {
public:
  /// The other two count only for a new event.
  NamedEvent(std::unique_ptr<NamedFile> file, bool manualReset, bool signalled);

  void set() override;
  void reset() override;
  DWORD wait(const Deadline& deadline) override;
  bool isNamed() const override { return true; }
  DWORD setOpenToEveryone(bool everyone) override { return file_->setOpenToEveryone(everyone); }

private:
  class Change;

  const std::unique_ptr<NamedFile> file_;
  std::mutex threads_;  // with the file's lock: guards the page
};

}  // namespace platform
