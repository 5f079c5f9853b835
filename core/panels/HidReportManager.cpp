#include "core/panels/HidReportManager.h"

#include "framework/log/Logger.h"
#include "protocols/bytes/CommandData.h"

namespace kiv {
namespace {

/// What a panel sends when all buttons have been let go.
bool isNullReport(const Data& report) {
  constexpr unsigned char kNothing[] = {1, 1, 0, 0, 0, 0, 0, 0};
  return CommandData(report).equals(Data(kNothing, sizeof kNothing));
}

void logChange(const char* operation, DWORD handle, LONG clientId) {
  log(category::kServerHid, kLogDetail, [&] {
    return StringBuilder("HidReportManager::")
           << operation << "(handle=" << handle << ", clientId=" << clientId << ")";
  });
}

}  // namespace

HidReportManager::HidReportManager() {
  log(category::kServer, kLogDetail, "HidReportManager::init: ");
}

HidReportManager::~HidReportManager() {
  TraceScope trace(category::kServerHid, "HidReportManager::~HidReportManager: ");
}

int HidReportManager::registerForReports(DWORD handle, const ReportRegistration& client) {
  logChange("registerForReports", handle, client.clientId);
  clients_.add(handle, client);
  return ERROR_SUCCESS;
}

void HidReportManager::unregisterForReports(LONG clientId, DWORD handle) {
  logChange("unregisterForReports", handle, clientId);
  clients_.remove(handle, clientId);
}

void HidReportManager::accept(DWORD handle, const Data& report) {
  const int size = static_cast<int>(report.size());
  TraceScope trace(category::kServerHid, [&] {
    return StringBuilder("HidReportManager::accept(handle=")
           << handle << ", report=" << toHexString(report.data(), size, true) << "): ";
  });
  if (size == 0) return trace.log("report empty.");
  if (isNullReport(report)) return trace.log("Null HID report (01 01 00 00 00 00 00 00).");
  clients_.forEach(
      handle,
      [&](const ReportRegistration& client) {
        client.callback(client.clientId, handle, report.data(), size);
        trace.log([&] { return StringBuilder("Callback clientId=") << client.clientId; });
      },
      [&](const ReportRegistration& client, const Exception& failure) {
        trace.log([&] {
          return StringBuilder("Caught Exception removing clientId=")
                 << client.clientId << ", Exception=" << failure.toString();
        });
      });
}

}  // namespace kiv
