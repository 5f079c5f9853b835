#pragma once
#include "framework/devices/Observer.h"
#include "framework/threads/Runnable.h"

namespace kiv {

/// One exchange with a device, or one step of a job: made with all that it needs, carried out once on the
/// calling thread, and gone. What it was given stays the caller's.
///
/// The answer is 0 or a Win32 code; 1 means that there was nothing to do, because the transport or the device
/// has no such operation at the moment. All that was begun has ended then: a task that listens takes its
/// place with an Attachment, and lets it go before it answers.
///
/// A device's long-lived tasks (alerts, notifications, scan data) go on afterwards, through operations of
/// their own, and die with the device.
class Task {
public:
  virtual ~Task() = default;
  virtual int doExecute() { return ERROR_INVALID_FUNCTION; }
};

}  // namespace kiv
