#include "transports/common/protocols/EscDataProtocol.h"

namespace kiv {

void EscDataProtocol::doAccept(Data& received) {
  filter_.change([&](FilterEscCommands& filter) { filter.put(received); });
  Data frame;
  while (filter_.change([&](FilterEscCommands& filter) { return filter.next(frame); })) {
    acceptFrame(frame);
    frame.clear();
  }
}

void EscDataProtocol::clearPendingData() {
  filter_.change([](FilterEscCommands& filter) { filter.clear(); });
}

}  // namespace kiv
