#include "core/printing/CpdStartPrintJobTask.h"

#include <sysinfoapi.h>

#include <algorithm>
#include <chrono>
#include <random>

#include "core/device/BidiTask.h"
#include "core/printing/CpdPrinter.h"
#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"
#include "protocols/npa/CpdPrinterCache.h"
#include "protocols/npa/NpaCommands.h"

namespace kiv {
namespace {

constexpr size_t kHostIdSize = 6;

/// Whole days since the beginning of 2002 in Greenwich; 0 on a computer that believes to live before.
int countDays() {
  using namespace std::chrono;
  SYSTEMTIME now;
  GetSystemTime(&now);
  sys_days today = year_month_day(year(now.wYear), month(now.wMonth), day(now.wDay));
  return std::max<int>((today - sys_days(2002y / January / 1)).count(), 0);
}

/// Made up once for each computer, and stored.
Data getHostId() {
  std::random_device random;
  Data made(kHostIdSize, 0), id;
  std::generate_n(made.data(), kHostIdSize, [&] { return static_cast<unsigned char>(random()); });
  bool isRead = LocalizedSettings().getBinaryDefault("Settings\\", "CpdPrinterHostId", id, made, kProductKey);
  return isRead && id.size() >= kHostIdSize ? id : made;
}

}  // namespace

CpdStartPrintJobTask::CpdStartPrintJobTask(CpdPrinter& printer, Connectable& connection,
                                           const PrintJobInfo& job)
    : StartPrintJobTask(printer, connection, job), cpdPrinter_(printer) {}

int CpdStartPrintJobTask::doExecute() {
  TraceScope trace(category::kServer, [this] {
    return StringBuilder("CpdStartPrintJobTask::doExecute() handle=") << printer_.getHandle();
  });
  if (readSetting("CpdPrinterDate", 0) != 0) sendDate();
  int result = StartPrintJobTask::doExecute();
  if (result == ERROR_SUCCESS) cpdPrinter_.setCacheField(CpdPrinterCache::kStatus, Data(1, 1));
  return trace.result(result);
}

void CpdStartPrintJobTask::sendDate() {
  SetLastDateCommand command;
  command.setDate(countDays());
  command.setHostId(getHostId().data());
  Data reply;
  if (int code = BidiTask(printer_, connection_, command.data(), reply).doExecute())
    log(category::kServer, kLogDetail,
        [&] { return StringBuilder("SetLastDate command failed, rc=") << code; });
}

}  // namespace kiv
