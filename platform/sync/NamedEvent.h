#pragma once
#include "platform/sync/Event.h"
#include "platform/sync/NamedObject.h"

namespace platform {

/// An event whose state lies in its file: `state` is 1 while it is signalled, `futex` counts how often it was
/// set. Threads wait for it in the kernel, which tells the setting one how many it has freed: a killed waiter
/// takes no signal with it.
class NamedEvent : public NamedObject<Event> {
public:
  /// The other two count only for a new event.
  NamedEvent(std::unique_ptr<NamedFile> file, bool manualReset, bool signalled);

  void set() override;
  void reset() override;
  DWORD wait(const Deadline& deadline) override;
};

}  // namespace platform
