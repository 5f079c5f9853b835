#include "transports/vud3/connections/Vud3UdpListener.h"

#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/vud3/connections/Vud3InternalVisitors.h"

namespace kiv {

Vud3UdpListener::Vud3UdpListener(const std::string& transportString)
    : DatagramAdapter(category::kVud3Transport, "Vud3UdpListener::receiver() thread exit") {
  DWORD devicePort = 0, localPort = 0;
  getLongProperty(transportString, property::kIpPort, devicePort);
  getLongProperty(transportString, property::kLocalIpPort, localPort);
  devicePort_ = static_cast<WORD>(devicePort);
  const int code = guard([&] { socket().bind({INADDR_ANY, static_cast<WORD>(localPort)}); });
  if (code != ERROR_SUCCESS) {
    log(category::kVud3Transport, kLogError,
        [=] { return StringBuilder("Vud3UdpListener::initialize() exception=") << code; });
    socket().bind({INADDR_ANY, 0});
  }
  log(category::kVud3Transport, kLogDetail,
      [=] { return StringBuilder("Vud3UdpListener::receiver() thread start localUdpPort=") << localPort; });
}

void Vud3UdpListener::bringUp(Connectable& above, Data& datagram, const SocketAddress& sender) {
  if (sender.getPort() != devicePort_ || datagram.size() == 0) return;
  sender_ = sender;
  reader_ = GetCurrentThreadId();
  Vud3ReportSourceVisitor source(*this, sender, sender == target_.get());
  above.doAccept(source);
  above.doAccept(datagram);
}

void Vud3UdpListener::doWrite(Data& data) {
  const SocketAddress target = GetCurrentThreadId() == reader_ ? sender_ : target_.get();
  TraceScope trace(category::kVud3Transport, [&] {
    return StringBuilder("Vud3UdpListener::doWrite() size=")
           << data.size() << " address=" << target.toString();
  });
  socket().sendTo(data, target);
}

}  // namespace kiv
