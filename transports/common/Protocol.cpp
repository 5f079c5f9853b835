#include "transports/common/Protocol.h"

#include "framework/Visitor.h"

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
  if (request.getStatus() == ERROR_SUCCESS && request.getAttribute() != static_cast<int>(size))
    request.setStatus(ERROR_TIMEOUT);
  return request.getStatus() == ERROR_SUCCESS;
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
