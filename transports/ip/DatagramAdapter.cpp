#include "transports/ip/DatagramAdapter.h"

#include "transports/ip/WinSockException.h"

namespace kiv {
namespace {

/// False when the socket is closed. What cannot be received is skipped, and a failing network is not asked
/// all the time.
bool receiveNext(UdpSocket& socket, Data& datagram, SocketAddress& sender, ReaderRun& run) {
  constexpr DWORD kPause = 100;
  while (!run.isStopping()) {
    try {
      return socket.receiveFrom(datagram, sender);
    } catch (const WinSockException& failure) {
      if (failure.getCode() != WSAEMSGSIZE && failure.getCode() != WSAECONNRESET) run.sleep(kPause);
    }
  }
  return false;
}

}  // namespace

void DatagramAdapter::startReading() {
  reader_ = std::make_unique<Reader>(*this, category_, [this, socket = socket_](ReaderRun& run) {
    Data datagram;
    SocketAddress sender;
    while (receiveNext(*socket, datagram, sender, run))
      run.deliver([&](Connectable& above) { bringUp(above, datagram, sender); });
  });
  reader_->start();
}

void DatagramAdapter::stopReading() {
  constexpr DWORD kPatience = 5000;
  socket_->close();
  if (reader_ && !reader_->stop(kPatience))
    log(category_, kLogError, "DatagramAdapter: the reader is still busy");
  else if (reader_ && farewell_)
    log(category_, kLogDetail, farewell_);
  reader_.reset();
}

void DatagramAdapter::bringUp(Connectable& above, Data& datagram, const SocketAddress&) {
  above.doAccept(datagram);
}

}  // namespace kiv
