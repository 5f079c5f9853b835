#include <cstring>

#include "core/calls/DeviceOperations.h"
#include "core/calls/ScannerAsyncDataClients.h"
#include "core/calls/System.h"
#include "protocols/properties/TagMap.h"

namespace kiv {
namespace {

std::shared_ptr<ScannerHandle> find(DWORD handle) {
  return Scanners::getInstance().find(handle);
}

/// Tells the scanner a setting of the coming scan: <0>Scan.Param.Resolution</0><1>300</1>
int sendSetting(LONG clientId, DWORD handle, const char* key, const std::string& value) {
  TagMap message;
  message.setValue("0", key);
  message.setValue("1", value);
  Data request(message.toString());
  return find(handle)->exchangeData(clientId, request);
}

}  // namespace

LONG System::KivOpenScanner(LONG clientId, DWORD handle) {
  return openDevice<Scanners>(clientId, handle, {ERROR_SUCCESS, ERROR_BUSY});
}

LONG System::KivCloseScanner(LONG clientId, DWORD handle) {
  return Scanners::getInstance().close(handle, clientId);
}

LONG System::KivDeleteScanner(LONG, DWORD handle) {
  return deleteDevice<Scanners>(handle);
}

LONG System::KivStartJobScanner(LONG clientId, DWORD handle, const char* parameters) {
  return find(handle)->startJob(clientId, parameters);
}

LONG System::KivEndJobScanner(LONG clientId, DWORD handle) {
  return find(handle)->endJob(clientId);
}

LONG System::KivCancelJobScanner(LONG clientId, DWORD handle) {
  return find(handle)->cancelJob(clientId);
}

LONG System::KivExchangeDataScanner(LONG clientId, DWORD handle, const BYTE* request, LONG requestSize,
                                    BYTE* buffer, LONG size, LONG* length) {
  Data data(request, requestSize);
  return fillFromDevice(buffer, size, *length, size,
                        [&](Data& reply) { return find(handle)->exchangeData(clientId, data, reply); });
}

LONG System::KivGetStringScanner(LONG, DWORD handle, const char* key, char* buffer, LONG size, LONG* length) {
  return getString<Scanners>(handle, key, buffer, size, *length);
}

LONG System::KivGetLongScanner(LONG, DWORD handle, const char* key, LONG* value) {
  return getLong<Scanners>(handle, key, *value);
}

LONG System::KivSetJobStringScanner(LONG clientId, DWORD handle, const char* key, const char* value) {
  // It would be read as markup, and could bring other settings with it.
  if (strchr(value, '<')) return ERROR_INVALID_PARAMETER;
  return sendSetting(clientId, handle, key, value);
}

LONG System::KivSetJobLongScanner(LONG clientId, DWORD handle, const char* key, LONG value) {
  return sendSetting(clientId, handle, key, std::to_string(value));
}

// Clients hear nothing of a scanner that did not take the registration: they open it first.
LONG System::KivRegisterForAsyncDataScanner(LONG clientId, DWORD handle, LONG mask,
                                            AsyncDataCallback* callback) {
  ClientCallback<AsyncDataCallback> client(clientId, mask, callback);
  find(handle)->registerForAsyncData(client);
  return ScannerAsyncDataClients::getInstance().registerClient(handle, client);
}

LONG System::KivUnregisterForAsyncDataScanner(LONG clientId, DWORD handle) {
  find(handle)->unregisterForAsyncData(clientId);
  ScannerAsyncDataClients::getInstance().unregisterClient(clientId, handle);
  return ERROR_SUCCESS;
}

LONG System::KivGetCurrentStateScanner(LONG, DWORD handle, LONG* state) {
  return Scanners::getInstance().acquire(handle)->getCurrentState(*state);
}

}  // namespace kiv
