/*
 * Holds an event's flag in memory and lets a taker clear it unless it is reset by hand; set() and
 * reset() can be overridden for state kept elsewhere.
 */
#pragma once
#include "platform/base/Waitable.h"

namespace platform {

class Event : public Waitable {
public:
  Event(bool manualReset, bool signalled) : manualReset_(manualReset), signalled_(signalled) {}

  virtual void set();
  virtual void reset();

  bool isSignalled(DWORD) const override { return signalled_; }
  DWORD take(DWORD) override;

private:
  const bool manualReset_;
  bool signalled_;  // guarded by the wait lock
};

}  // namespace platform
