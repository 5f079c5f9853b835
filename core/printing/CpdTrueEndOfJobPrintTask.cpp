#include "core/printing/CpdTrueEndOfJobPrintTask.h"

#include "core/device/BidiTask.h"
#include "core/printing/NotificationTask.h"
#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"

namespace kiv {
namespace {

constexpr unsigned char kQueryJobsCompleted[] = {0xA5, 0, 8, 0x50, 0x05, 0x02, 0, 0, 0, 0, 1};
constexpr size_t kCompletedSize = 26;  // any other reply means that the printer is still busy

}  // namespace

int CpdTrueEndOfJobPrintTask::doExecute() {
  TraceScope trace(category::kServer, [this] {
    return StringBuilder("CpdTrueEndOfJobPrintTask::doExecute() handle=") << printer_.getHandle();
  });
  if (doQueryPrinter_) {
    waitForPrinter();
    tellClients();
  } else {
    TraceScope untold(category::kServer, "CpdTrueEndOfJobPrintTask::doExecute: doQueryPrinter=false.");
    tellClients();
  }
  return trace.result(ERROR_SUCCESS);
}

void CpdTrueEndOfJobPrintTask::waitForPrinter() {
  const DWORD interval = readSetting("TeojInterval", 1000), duration = readSetting("TeojDuration", 60000);
  const DWORD start = GetTickCount();
  while (GetTickCount() - start < duration) {  // also when the tick count wraps in between
    if (isCompleted()) return;
    Sleep(interval);
  }
}

bool CpdTrueEndOfJobPrintTask::isCompleted() {
  Data request(kQueryJobsCompleted, sizeof kQueryJobsCompleted), reply;
  int code = BidiTask(printer_, connection_, request, reply).doExecute();
  log(category::kServer, kLogDetail, [&] {
    if (code) return StringBuilder("QueryJobsCompleted failed, rc=") << code;
    return StringBuilder("QueryJobsCompleted response from printer handle=")
           << printer_.getHandle() << " " << reply;
  });
  return code == ERROR_SUCCESS && reply.size() == kCompletedSize;
}

void CpdTrueEndOfJobPrintTask::tellClients() {
  const DWORD job = printer_.getJobInfo().getSpoolerJobId();
  const unsigned char id[] = {static_cast<unsigned char>(job), static_cast<unsigned char>(job >> 8)};
  Notification notification{0, PRINTER_NOTIFICATIONS, NOTIFICATION_TRUE_END_OF_JOB, Data(id, sizeof id)};
  printer_.notify(notification);
}

}  // namespace kiv
