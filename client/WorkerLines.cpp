#include "client/WorkerLines.h"

#include "framework/base/Exception.h"
#include "framework/log/Logger.h"

namespace kiv {
namespace {

constexpr struct {
  std::string_view call;
  WorkerLine line;
  const char* name;
} kSlips[] = {
    {"KivCancelJobPrinter", WorkerLine::kComError, "KivCanceJobPrinterRunnable"},
    {"KivGetCachePrinter", WorkerLine::kComError, "KivGetCachePrinterRunnable"},
    {"KivGetDiscoveryDefaults", WorkerLine::kComError, "KivgetDiscoveryDefaultsRunnable()"},
    {"KivRegisterForAlertsPrinter", WorkerLine::kComError, "KivRegistforAlertsPrinterRunnable()"},
    {"KivSetJobLongScanner", WorkerLine::kException, "SetJobLongScannerRunnable()"},
    {"KivValidatePortName", WorkerLine::kException, "KivValidataPortName()"},
    {"KivEnumScanners", WorkerLine::kCallbackError, "EnumScannersRunnable()"},
    {"KivEnumHids", WorkerLine::kCallback, "KivHidsRunnable()"},
};

}  // namespace

std::string getWorkerName(const char* call, WorkerLine line) {
  for (const auto& slip : kSlips)
    if (slip.call == call && slip.line == line) return slip.name;
  return std::string(call) + "Runnable()";
}

void logComError(const char* call, HRESULT result) {
  log(category::kComClient, kLogError, [&] {
    return StringBuilder(getWorkerName(call, WorkerLine::kComError))
           << " COM error = 0x" << StringBuilder(static_cast<DWORD>(result), 16).str();
  });
}

void logException(const std::string& name, int code) {
  log(category::kComClient, kLogError, [&] { return StringBuilder(name) << " exception=" << code; });
}

void logMissingWorker(const std::string& call, int code) {
  try {
    throw;
  } catch (const Exception& failure) {
    if (call == "KivCancelJobPrinter")
      return log(category::kComClient, kLogError,
                 [&] { return StringBuilder(call) << "() exception context=" << failure.getMessage(); });
  } catch (...) {  // it has no message
  }
  bool isNamedAsWorker = call == "KivStartJobPrinter" || call == "KivValidatePortName";
  logException(isNamedAsWorker ? getWorkerName(call.c_str(), WorkerLine::kException) : call + "()", code);
}

}  // namespace kiv
