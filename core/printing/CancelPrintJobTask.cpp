#include "core/printing/CancelPrintJobTask.h"

#include "framework/devices/Attachment.h"
#include "framework/log/Logger.h"
#include "protocols/npa/CpdPrinterAlert.h"

namespace kiv {
namespace {

constexpr size_t kBlockSize = 4096;
constexpr int kMostBlocks = 256;
constexpr int kMostFailures = 5;

}  // namespace

int CancelPrintJobTask::doExecute() {
  TraceScope trace(category::kServer, "CancelPrintJobTask");
  int blocks;
  {
    Attachment listening(*this, printer_);
    blocks = writeZeros();
  }
  log(category::kServer, kLogDetail, [&] {
    if (!acknowledged_.wait(0))
      return StringBuilder("Cancel Print Acknowledge alert never received from printer");
    return StringBuilder("CancelPrintJobTask sent ") << 4 * blocks << "k of NULLs before getting response";
  });
  return trace.result(ERROR_SUCCESS);
}

int CancelPrintJobTask::writeZeros() {
  int failures = 0, total = 0;
  for (int blocks = 0; blocks < kMostBlocks; ++blocks) {
    Data zeros(kBlockSize, 0);
    connection_.doWrite(zeros);
    int written = zeros.getAttribute();
    if (written == 0 && ++failures == kMostFailures) {
      log(category::kServer, kLogDetail, "CancelPrintJobTask failed to send NULLs, bailing out");
      return blocks;
    }
    total += written;
    log(category::kServer, kLogDetail, [&] {
      return StringBuilder("CancelPrintJobTask wrote ") << written << " bytes, " << total << " bytes total";
    });
    if (acknowledged_.wait(50)) return blocks + 1;
  }
  return kMostBlocks;
}

void CancelPrintJobTask::update(Data& block) {
  if (!CpdPrinterAlert::isCancelAcknowledged(block)) return;
  log(category::kServer, kLogDetail, "Received Cancel Print Acknowledged Alert");
  acknowledged_.set();
}

}  // namespace kiv
