#pragma once
#include "core/device/ClientCallback.h"
#include "core/panels/HidClients.h"
#include "framework/base/Data.h"
#include "framework/base/SingleInstance.h"

namespace kiv {

/// Hands the reports of the button panels, such as a button pressed, to the clients who registered for them.
class HidReportManager : public SingleInstance<HidReportManager> {
public:
  ~HidReportManager();

  /// Always answers 0. Before the device is asked: it may send the first report at once.
  int registerForReports(DWORD handle, const ReportRegistration& client);
  void unregisterForReports(LONG clientId, DWORD handle);
  /// Calls the clients on this thread.
  void accept(DWORD handle, const Data& report);

private:
  friend SingleInstance;
  HidReportManager();

  HidClients<ReportRegistration> clients_;
};

}  // namespace kiv
