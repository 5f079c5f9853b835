/*
 * Passes registrations for reports straight to the shared device, without looking whether the
 * client has it open.
 */
#pragma once
#include "core/handles/DeviceHandle.h"
#include "core/panels/Hid.h"

namespace kiv {

/// Has no jobs.
class HidHandle final : public DeviceHandle<Hid> {
public:
  using DeviceHandle::DeviceHandle;

  int registerForReports(const ReportRegistration& client) { return call(&Hid::registerForReports, client); }
  int unregisterForReports(LONG clientId) { return call(&Hid::unregisterForReports, clientId); }
};

}  // namespace kiv
