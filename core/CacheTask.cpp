/*
 * Fills the cache from a printer's answer: doExecute() has the task listen only while the visit
 * lasts, and update() stores a matching block and sets the flag that doExecute() checks.
 */
#include "core/CacheTask.h"

#include "core/Visit.h"
#include "framework/Attachment.h"
#include "framework/Logger.h"
#include "framework/TransportNames.h"
#include "protocols/ByteReader.h"
#include "protocols/CpdPrinterCache.h"
#include "protocols/NpaCommands.h"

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
  // A visit that succeeds without a matching block is a timeout; one that fails keeps its own
  // code.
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
