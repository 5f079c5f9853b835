#pragma once
#include "core/device/ClientCallback.h"
#include "core/panels/HidClients.h"
#include "framework/base/SingleInstance.h"
#include "protocols/bytes/Notification.h"

namespace kiv {

/// Tells clients what becomes of the button panels: for example that one is connected, or lost. A client gets
/// the notifications of the category that it registered for, and never the same id twice in a row. Its
/// registration stays when the panel is closed, and so does the id that it knows.
class HidNotificationManager : public SingleInstance<HidNotificationManager> {
public:
  ~HidNotificationManager();

  /// Both answer 0, whether or not there was something to do.
  int registerForNotifications(DWORD handle, const NotificationRegistration& client);
  int unregisterForNotifications(LONG clientId, DWORD handle);
  /// Calls the clients on this thread.
  void acceptNotification(const Notification& notification);

private:
  friend SingleInstance;
  HidNotificationManager();

  HidClients<NotificationRegistration> clients_;
};

}  // namespace kiv
