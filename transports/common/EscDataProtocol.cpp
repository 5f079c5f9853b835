#include "transports/common/EscDataProtocol.h"

namespace kiv {

void EscDataProtocol::doAccept(Data& received) {
  filter_.put(received);
  for (Data frame; filter_.next(frame); frame.clear()) acceptFrame(frame);
}

}  // namespace kiv
