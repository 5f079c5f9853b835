#include "core/printing/CacheTask.h"

#include "core/device/Visit.h"
#include "framework/devices/Attachment.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/npa/CpdPrinterCache.h"
#include "protocols/npa/NpaCommands.h"

namespace kiv {

int CacheTask::doExecute() {
  TraceScope trace(category::kServer, [this] {
    return StringBuilder("CacheTask::doExecute() handle=") << printer_.getHandle();
  });
  int result;
  {
    Attachment listening(*this, printer_);
    result = visit(printer_, connection_, visitor::kCacheData);
  }
  return trace.result(result == ERROR_SUCCESS && !isReceived_ ? ERROR_TIMEOUT : result);
}

void CacheTask::update(Data& block) {
  if (!GetCacheCommand().isResponse(block)) return;
  if (!cache_.setTail(block.data(), block.size())) {
    log(category::kServer, kLogDetail, "CacheTask::doUpdate() insufficient buffer space");
    return;
  }
  if (ByteReader(cache_).byte(0) == 0xA5) cache_.consume(CpdPrinterCache::kHeaderSize, false);
  isReceived_ = true;
}

}  // namespace kiv
