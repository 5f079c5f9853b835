#pragma once
#include "core/handles/DeviceHandle.h"
#include "core/printing/Printer.h"

namespace kiv {

class PrinterHandle final : public DeviceHandle<Printer> {
public:
  using DeviceHandle::DeviceHandle;

  /// Answers 5 while anybody has a job, the client itself included.
  int startJob(LONG clientId, const PrintJobInfo& job);
  // These two are the job owner's, and answer 5 to others.
  int write(LONG clientId, Data& data);
  /// Answers what became of the document (JobOutcome). Who has canceled it himself gets 0.
  int endJob(LONG clientId);
  /// Any client may cancel. The thread that prints may be waiting for the printer: it calls cancelPrint when it is
  /// back, and what is queued until then is dropped at once.
  void requestCancel(LONG clientId);
  int cancelPrint(LONG clientId);

  int exchangeNpa(LONG, Data& request, Data& reply) { return call(&Printer::exchangeNpa, request, reply); }
  int getCache(LONG, Data& cache) { return call(&Printer::getCache, cache); }
  int registerForAlerts(const ClientCallback<AlertCallback>& client) {
    return call(&Printer::registerForAlerts, client);
  }
  int unregisterForAlerts(LONG clientId) { return call(&Printer::unregisterForAlerts, clientId); }
  int registerForNotifications(const NotificationRegistration& client) {
    return call(&Printer::registerForNotifications, client);
  }
  int unregisterForNotifications(LONG clientId) {
    return call(&Printer::unregisterForNotifications, clientId);
  }

private:
  void abandon(Job& job) override;
};

}  // namespace kiv
