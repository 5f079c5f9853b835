#include "transports/ip/NetworkPrinter.h"

#include "protocols/bytes/ByteWriter.h"

namespace kiv {

Data wrapPrinterCache(const Data& cache) {
  constexpr size_t kUnused = 5;
  if (cache.size() <= kUnused) return {};
  Data content(cache);
  content.consume(kUnused, false);
  ByteWriter packet;
  packet.byte(0xA5).big16(static_cast<WORD>(cache.size())).big32(0x50E08100).byte(0xFF).bytes(content);
  return packet.data();
}

int recoverPrinter(RecoverableLink& link, ReaderRun& run, const RecoverySteps& steps) {
  constexpr DWORD kRetryInterval = 1000;
  link.closeLost(run);
  int code = ERROR_CANCELLED;
  while (!run.isStopping() && (code = link.reopen(run)) != ERROR_SUCCESS) {
    steps.afterFailure();
    run.sleep(kRetryInterval);
  }
  if (code != ERROR_SUCCESS || run.isStopping()) return code;
  Data alert = ByteWriter().byte(0xA5).big32(0x000540FF).byte(1).zeros(2).data();
  steps.beforeAlert(alert);
  run.deliver(alert);
  return code;
}

}  // namespace kiv
