#include "core/printing/NotificationTask.h"

#include "framework/log/Logger.h"

namespace kiv {

int NotificationTask::registerClient(const NotificationRegistration& client) {
  clients_.put({client.clientId, client.category, client.lastId, client.callback, nullptr});
  return ERROR_SUCCESS;
}

int NotificationTask::unregisterClient(LONG clientId) {
  return clients_.remove(clientId) ? ERROR_SUCCESS : ERROR_INVALID_FUNCTION;
}

void NotificationTask::notify(const Notification& notification) {
  log(category::kServer, kLogDetail, [&] {
    return StringBuilder("NotificationTask handle=")
           << handle_ << ", category=" << notification.category << ", notificationId=" << notification.id;
  });
  const Data& payload = notification.data;
  clients_.forEach([&](const NotificationRegistration& client) {
    if (client.callback)
      client.callback(handle_, notification.category, notification.id, payload.data(),
                      static_cast<DWORD>(payload.size()), client.clientId);
  });
}

}  // namespace kiv
