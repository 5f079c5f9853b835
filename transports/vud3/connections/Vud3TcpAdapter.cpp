#include "transports/vud3/connections/Vud3TcpAdapter.h"

#include "transports/ip/WinSockException.h"
#include "transports/vud3/connections/Vud3AddressOwner.h"
#include "transports/vud3/connections/Vud3InternalVisitors.h"

namespace kiv {

void Vud3TcpAdapter::doWrite(Data& data) {
  if (Connection connection = connection_.get()) return connection->send(data);
  data.setStatus(WSAENOTCONN);
  data.setAttribute(0);
}

int Vud3TcpAdapter::doOpen() {
  TraceScope trace(category::kVud3Transport, "Vud3TcpAdapter::doOpen()");
  const int code = guard([this] {
    auto connection = std::make_shared<TcpSocket>();
    connection_.set(connection);  // from now on it can be ended from outside
    connect(connection);
  });
  if (code != ERROR_SUCCESS) disconnect(kNone);
  return trace.result(code);
}

void Vud3TcpAdapter::connect(const Connection& connection) {
  connection->bind({INADDR_ANY, 0});
  const SocketAddress device = device_.get();
  connection->connect(device);
  expectVud3Device(device, hardwareAddress_);
  if (connection_.get() != connection) throw WinSockException("Vud3TcpAdapter", WSAECONNABORTED);
  auto reader = std::make_unique<Reader>(*this, category::kVud3Transport,
                                         [this, connection](ReaderRun& run) { read(run, *connection); });
  reader->start();
  reader_.set(std::move(reader));
}

int Vud3TcpAdapter::doClose() {
  TraceScope trace(category::kVud3Transport, "Vud3TcpAdapter::doClose()");
  stopReading();
  return trace.result(ERROR_SUCCESS);
}

void Vud3TcpAdapter::stopReading() {
  constexpr DWORD kPatience = 5000;
  disconnect(channel_.exchange(kNone));
  auto reader = reader_.change([](auto& reader) { return std::exchange(reader, nullptr); });
  if (reader && !reader->stop(kPatience))
    log(category::kVud3Transport, kLogError, "Vud3TcpAdapter: the reader is still busy");
}

// Nothing may be written any more when the loss is counted.
void Vud3TcpAdapter::disconnect(Channel channel) {
  Connection connection = connection_.change([](Connection& current) { return std::exchange(current, {}); });
  if (!connection) return;
  guard([&] { connection->shutdown(SD_SEND); });
  if (channel != kNone) lost_ = connection->getInFlight();
  guard([&] { connection->close(); });
}

void Vud3TcpAdapter::setConnected(bool isConnected) {
  TraceScope trace(category::kVud3Transport,
                   [=] { return StringBuilder("Vud3TcpAdapter::setConnected() connected=") << isConnected; });
  const Channel before = channel_.exchange(isConnected ? kGranted : kNone);
  if (isConnected)
    lost_ = 0;
  else
    disconnect(before);
}

// A connection that has ended refuses to be shut down.
size_t Vud3TcpAdapter::endSending() {
  Channel granted = kGranted;
  channel_.compare_exchange_strong(granted, kEnding);
  const Connection connection = connection_.get();
  if (!connection || guard([&] { connection->shutdown(SD_SEND); }) != ERROR_SUCCESS) return 0;
  return connection->getInFlight();
}

int Vud3TcpAdapter::waitUntilArrived(DWORD milliseconds) {
  constexpr DWORD kLook = 10;
  const Connection connection = connection_.get();
  if (!connection) return WSAENOTCONN;
  if (milliseconds == INFINITE) return connection->waitUntilArrived();
  DWORD waited = 0;
  for (; connection->getInFlight() > 0 && waited < milliseconds; waited += kLook) Sleep(kLook);
  return waited < milliseconds ? ERROR_SUCCESS : ERROR_TIMEOUT;
}

void Vud3TcpAdapter::setAddress(DWORD address) {
  device_.change([=](SocketAddress& device) { device = SocketAddress(address, device.getPort()); });
}

void Vud3TcpAdapter::read(ReaderRun& run, TcpSocket& connection) {
  try {
    for (Data received; connection.receive(received);) run.deliver(received);
  } catch (const WinSockException& end) {
    handleReceiverException(run, end.getCode());
  }
}

void Vud3TcpAdapter::handleReceiverException(ReaderRun& run, int code) {
  if (code != ERROR_SUCCESS && code != WSAECONNRESET) return;
  bool isLoss = false;
  run.whileOwned([&] { isLoss = channel_ == kGranted; });
  if (!isLoss) return;
  log(category::kVud3Transport, kLogDetail,
      [=] { return StringBuilder("Vud3TcpAdapter::handleReceiverException() error=") << code; });
  run.deliver([this](Connectable& above) {
    Vud3ConnectionLostVisitor lost(*this);
    above.doAccept(lost);
  });
}

}  // namespace kiv
