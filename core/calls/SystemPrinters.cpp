#include <cstring>

#include "core/calls/DeviceOperations.h"
#include "core/calls/PrintJobFlags.h"
#include "core/calls/System.h"
#include "framework/base/StringBuilder.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/npa/NpaCommand.h"

namespace kiv {
namespace {

std::shared_ptr<PrinterHandle> find(DWORD handle) {
  return Printers::getInstance().find(handle);
}

/// Starts and ends of jobs, and registrations for alerts: the system sends those itself, and would not know
/// of a client's.
bool isReserved(const NpaCommand& request) {
  ByteReader packet(request.data());
  bool isJob = packet.size() > 5 && packet.byte(4) == 0x05 && packet.byte(5) <= 0x01;
  bool isAlertRegistration = packet.size() == 9 && packet.part(4, 3) == "\xE0\x73\x01";
  return isJob || isAlertRegistration;
}

}  // namespace

LONG System::KivOpenPrinter(LONG clientId, DWORD handle) {
  return openDevice<Printers>(clientId, handle, {ERROR_SUCCESS, ERROR_BUSY});
}

LONG System::KivClosePrinter(LONG clientId, DWORD handle) {
  return Printers::getInstance().close(handle, clientId);
}

LONG System::KivDeletePrinter(LONG, DWORD handle) {
  return deleteDevice<Printers>(handle);
}

LONG System::KivStartJobPrinter(LONG clientId, DWORD handle, LONG spoolerJobId, const char* printObject,
                                const char* computer, const char* document, const char* user) {
  // Printers that show the user want at least a blank.
  PrintJobInfo job(spoolerJobId, 0, printObject, u"", computer, document, *user ? user : " ", "");
  int code = find(handle)->startJob(clientId, job);
  if (code == ERROR_SUCCESS) PrintJobFlags::getInstance().add(handle);
  return code;
}

LONG System::KivWritePrinter(LONG clientId, DWORD handle, const BYTE* bytes, LONG size, LONG* written) {
  *written = 0;
  Data data(bytes, size);
  auto job = PrintJobFlags::getInstance().find(handle);
  int code = find(handle)->write(clientId, data);
  *written = data.getAttribute();
  return job && job->isCancelRequested ? find(handle)->cancelPrint(clientId) : code;
}

LONG System::KivEndJobPrinter(LONG clientId, DWORD handle) {
  auto job = PrintJobFlags::getInstance().find(handle);
  int code = find(handle)->endJob(clientId);
  if (code != ERROR_ACCESS_DENIED) PrintJobFlags::getInstance().remove(handle, job);
  return code;
}

// The thread that writes the job may be waiting for the printer: it cancels when it is back.
LONG System::KivCancelJobPrinter(LONG clientId, DWORD handle) {
  auto job = PrintJobFlags::getInstance().find(handle);
  if (!job) return ERROR_SUCCESS;
  find(handle)->requestCancel(clientId);
  job->isCancelRequested = true;
  return ERROR_SUCCESS;
}

LONG System::KivExchangeNpaPrinter(LONG clientId, DWORD handle, const BYTE* request, LONG requestSize,
                                   BYTE* buffer, LONG size, LONG* length) {
  NpaCommand command(request, requestSize);
  if (!command.isComplete() || isReserved(command)) return ERROR_ACCESS_DENIED;
  return fillFromDevice(buffer, size, *length, size, [&](Data& reply) {
    return find(handle)->exchangeNpa(clientId, command.data(), reply);
  });
}

LONG System::KivGetCachePrinter(LONG clientId, DWORD handle, BYTE* buffer, LONG size, LONG* length) {
  constexpr LONG kLargestCache = 1024;
  return fillFromDevice(buffer, size, *length, kLargestCache, [&](Data& cache) {
    return Printers::getInstance().acquire(handle)->getCache(clientId, cache);
  });
}

LONG System::KivGetStringPrinter(LONG, DWORD handle, const char* key, char* buffer, LONG size, LONG* length) {
  *buffer = '\0';
  return getString<Printers>(handle, key, buffer, size, *length);
}

LONG System::KivGetWideStringPrinter(LONG, DWORD handle, const char* key, char16_t* buffer, LONG size,
                                     LONG* length) {
  memset(buffer, 0, size);
  *length = 0;
  return getProperty<Printers>(handle, [&](const std::string& record) {
    std::string value;
    int code = getStringProperty(record, key, value);
    return code == ERROR_SUCCESS ? fillBuffer(buffer, size, *length, toWideString(value)) : code;
  });
}

LONG System::KivGetByteArrayPrinter(LONG, DWORD handle, const char* key, BYTE* buffer, LONG size,
                                    LONG* length) {
  *length = 0;
  return getProperty<Printers>(handle, [&](const std::string& record) {
    DWORD needed = 0;
    int code = getByteArrayProperty(record, key, buffer, size, needed);
    *length = static_cast<LONG>(needed);
    return code;
  });
}

LONG System::KivGetLongPrinter(LONG, DWORD handle, const char* key, LONG* value) {
  return getLong<Printers>(handle, key, *value);
}

LONG System::KivSetStringPrinter(LONG clientId, DWORD handle, const char* key, const char* value,
                                 LONG length) {
  return Printers::getInstance().acquire(handle)->setString(clientId, key, api::readText(value, length));
}

LONG System::KivSetLongPrinter(LONG clientId, DWORD handle, const char* key, LONG value) {
  return Printers::getInstance().acquire(handle)->setLong(clientId, key, value);
}

LONG System::KivSetByteArrayPrinter(LONG clientId, DWORD handle, const char* key, const BYTE* bytes,
                                    LONG size) {
  return Printers::getInstance().acquire(handle)->setByteArray(clientId, key, Data(bytes, size));
}

LONG System::KivRegisterForAlertsPrinter(LONG clientId, DWORD handle, LONG mask, AlertCallback* callback) {
  return find(handle)->registerForAlerts({clientId, static_cast<DWORD>(mask), callback});
}

LONG System::KivUnregisterForAlertsPrinter(LONG clientId, DWORD handle) {
  return find(handle)->unregisterForAlerts(clientId);
}

LONG System::KivRegisterForNotificationsPrinter(LONG clientId, DWORD handle, LONG category,
                                                NotificationCallback* callback) {
  Data none;
  return find(handle)->registerForNotifications({clientId, static_cast<DWORD>(category), 0, callback, &none});
}

LONG System::KivUnregisterForNotificationsPrinter(LONG clientId, DWORD handle) {
  return find(handle)->unregisterForNotifications(clientId);
}

LONG System::KivGetCurrentStatePrinter(LONG, DWORD handle, LONG* state) {
  return Printers::getInstance().acquire(handle)->getCurrentState(*state);
}

}  // namespace kiv
