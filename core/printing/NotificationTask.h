#pragma once
#include "core/device/ClientCallback.h"
#include "core/device/ClientList.h"
#include "core/device/Task.h"
#include "protocols/bytes/Notification.h"

namespace kiv {

/// What a printer tells about its jobs, in notifications of category 1.
enum PrinterNotification : DWORD {
  PRINTER_PRINTING_AND_OKAY = 1,  // the first three are also the codes of the printer's states
  PRINTER_PRINTING_AND_ERROR = 2,
  PRINTER_IDLE_AND_OKAY = 3,
  NOTIFICATION_START_JOB_REQUESTED = 4,
  NOTIFICATION_FIRST_WRITE = 5,
  NOTIFICATION_END_JOB_REQUESTED = 6,
  NOTIFICATION_JOB_CANCELED = 7,
  NOTIFICATION_TRUE_END_OF_JOB = 8,  // with the low 16 bits of the spooler's job id, low byte first
};

/// Tells the clients of a printer how its jobs go. Every client gets every notification, whatever category it
/// registered with. Lives as long as the printer.
class NotificationTask : public Task {
public:
  explicit NotificationTask(DWORD handle) : handle_(handle) {}

  int registerClient(const NotificationRegistration& client);
  /// Answers 1 when the client was not registered.
  int unregisterClient(LONG clientId);
  void forgetClients() { clients_.clear(); }
  /// Calls the clients on this thread.
  void notify(const Notification& notification);

private:
  const DWORD handle_;
  ClientList<NotificationRegistration> clients_;
};

}  // namespace kiv
