#include "core/panels/HidNotificationManager.h"

#include "framework/log/Logger.h"

namespace kiv {

HidNotificationManager::HidNotificationManager() {
  log(category::kServer, kLogDetail, "HidNotificationManager::init: ");
}

HidNotificationManager::~HidNotificationManager() {
  TraceScope trace(category::kServer, "HidNotificationManager::~HidNotificationManager: ");
}

int HidNotificationManager::registerForNotifications(DWORD handle, const NotificationRegistration& client) {
  TraceScope trace(category::kServer, "HidNotificationManager::register: ");
  clients_.add(handle, {client.clientId, client.category, 0, client.callback, nullptr});
  return trace.result(ERROR_SUCCESS);
}

int HidNotificationManager::unregisterForNotifications(LONG clientId, DWORD handle) {
  TraceScope trace(category::kServer, "HidNotificationManager::unregister: ");
  clients_.remove(handle, clientId);
  return trace.result(ERROR_SUCCESS);
}

void HidNotificationManager::acceptNotification(const Notification& notification) {
  TraceScope trace(category::kServer, [&notification] {
    return StringBuilder("HidNotificationManager::acceptNotification(")
           << "handle=" << notification.handle << ", cat=" << notification.category
           << ", id=" << notification.id;
  });
  auto name = [&notification](const char* what, const NotificationRegistration& client) {
    return StringBuilder(what) << " client handle=" << notification.handle << " clientID=" << client.clientId;
  };
  clients_.forEach(
      notification.handle,
      [&](NotificationRegistration& client) {
        if (client.category != notification.category || client.lastId == notification.id) return;
        client.callback(notification.handle, notification.category, notification.id, nullptr, 0,
                        client.clientId);
        client.lastId = notification.id;
        trace.log([&] { return name("Callback", client); });
      },
      [&](const NotificationRegistration& client, const Exception& failure) {
        trace.log(
            [&] { return name("Caught Exception removing", client) << " Exception=" << failure.toString(); });
      });
}

}  // namespace kiv
