/*
 * Holds what the protocols share: handing data to the neighbour above or below, and judging what
 * became of a write. A lower layer reports through the status and through the attribute, which
 * tells the number of bytes written; both helpers for writing rely on that pair.
 */
#include "transports/common/protocols/Protocol.h"

#include <algorithm>

#include "framework/devices/Visitor.h"

namespace kiv {

void Protocol::passUp(Data& data) {
  if (Connectable* above = getSide(0))
    above->doAccept(data);
  else
    data.setStatus(ERROR_INVALID_HANDLE);
}

void Protocol::passDown(Data& data) {
  if (Connectable* below = getSide(1))
    below->doWrite(data);
  else
    data.setStatus(ERROR_INVALID_HANDLE);
}

bool Protocol::isWritten(Data& request, size_t size) {
  // With 3 of 6 bytes written and status 0, the status becomes 1460; an error that is already
  // there is kept.
  if (request.getStatus() == ERROR_SUCCESS && request.getAttribute() != static_cast<int>(size))
    request.setStatus(ERROR_TIMEOUT);
  return request.getStatus() == ERROR_SUCCESS;
}

void Protocol::passDownInBlocks(Data& data, size_t blockSize, const std::function<bool()>& isOver) {
  int status = ERROR_SUCCESS;
  size_t written = 0;
  while (status == ERROR_SUCCESS && data.size() > 0 && !isOver()) {
    Data block(data.data(), std::min(data.size(), blockSize));
    const size_t size = block.size();
    passDown(block);
    // Keeps the attribute within 0 and the block's size, so that neither a negative nor a too
    // large one upsets the count.
    const size_t taken = std::min<size_t>(std::max(block.getAttribute(), 0), size);
    data.consume(taken, false);
    written += taken;
    status = block.getStatus();
    // Without this a neighbour that takes nothing and reports success would keep the loop going
    // forever.
    if (status == ERROR_SUCCESS && taken == 0) status = ERROR_WRITE_FAULT;
  }
  data.setStatus(status);
  data.setAttribute(static_cast<int>(written));
}

void ForwardingProtocol::doAccept(Visitor& visitor) {
  visitor.doAtPrintProtocol(*this, getSide(0));
}

int ForwardingProtocol::doOpen() {
  Connectable* below = getSide(1);
  return below ? below->open() : ERROR_INVALID_HANDLE;
}

int ForwardingProtocol::doClose() {
  Connectable* below = getSide(1);
  return below ? below->release() : ERROR_INVALID_HANDLE;
}

}  // namespace kiv
