#include "api/Events.h"
#include "core/calls/DeviceOperations.h"
#include "core/calls/System.h"
#include "core/panels/HidNotificationManager.h"
#include "core/panels/HidReportManager.h"

namespace kiv {

LONG System::KivOpenHid(LONG clientId, DWORD handle) {
  return openDevice<Hids>(clientId, handle, {ERROR_SUCCESS, ERROR_DUP_NAME, ERROR_BUSY});
}

LONG System::KivCloseHid(LONG clientId, DWORD handle) {
  return Hids::getInstance().close(handle, clientId);
}

LONG System::KivDeleteHid(LONG, DWORD handle) {
  return deleteDevice<Hids>(handle);
}

// The panel may send the first report at once: so the manager has to know the client before.
LONG System::KivRegisterForReportsHid(LONG clientId, DWORD handle, ReportCallback* callback) {
  if (!callback) return ERROR_INVALID_FUNCTION;
  auto panel = Hids::getInstance().find(handle);
  if (!panel->getDevice()) return ERROR_INVALID_HANDLE;
  HidReportManager& manager = HidReportManager::getInstance();
  if (int code = manager.registerForReports(handle, {clientId, callback})) return code;
  int code = guard([&] { return panel->registerForReports({clientId, callback}); });
  if (code != ERROR_SUCCESS) manager.unregisterForReports(clientId, handle);
  return code;
}

LONG System::KivUnregisterForReportsHid(LONG clientId, DWORD handle) {
  auto panel = Hids::getInstance().find(handle);
  HidReportManager::getInstance().unregisterForReports(clientId, handle);
  return panel->getDevice() ? panel->unregisterForReports(clientId) : ERROR_SUCCESS;
}

LONG System::KivRegisterForNotificationsHid(LONG clientId, DWORD handle, NotificationCallback* callback) {
  Data none;
  return HidNotificationManager::getInstance().registerForNotifications(
      handle, {clientId, PANEL_NOTIFICATIONS, 0, callback, &none});
}

LONG System::KivUnregisterForNotificationsHid(LONG clientId, DWORD handle) {
  return HidNotificationManager::getInstance().unregisterForNotifications(clientId, handle);
}

LONG System::KivGetStringHid(LONG, DWORD handle, const char* key, char* buffer, LONG size, LONG* length) {
  return getString<Hids>(handle, key, buffer, size, *length);
}

LONG System::KivGetLongHid(LONG, DWORD handle, const char* key, LONG* value) {
  return getLong<Hids>(handle, key, *value);
}

LONG System::KivGetCurrentStateHid(LONG, DWORD handle, LONG* state) {
  return Hids::getInstance().acquire(handle)->getCurrentState(*state);
}

}  // namespace kiv
