#pragma once
#include "api/Events.h"
#include "core/device/ClientCallback.h"
#include "core/device/ClientList.h"
#include "core/device/Task.h"
#include "protocols/bytes/Notification.h"

namespace kiv {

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
