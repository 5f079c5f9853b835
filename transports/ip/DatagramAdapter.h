#pragma once
#include "framework/devices/PrintAdapter.h"
#include "transports/common/Reader.h"
#include "transports/common/ReaderOwner.h"
#include "transports/ip/UdpSocket.h"

namespace kiv {

/// The wire end of a connection over UDP: a socket, and the thread that brings up what arrives there. Whoever
/// makes the connection starts the thread when all components are linked, for anybody may send something at
/// any time.
///
/// The thread ends with the connection and for no other reason: not for a datagram that is too long, nor for
/// the notice that an earlier one found nobody, nor for what the components above raise.
class DatagramAdapter : public PrintAdapter, public ReaderOwner {
public:
  ~DatagramAdapter() override { stopReading(); }
  void startReading();
  /// Closes the socket.
  void stopReading() override;

protected:
  /// The class binds the socket, or connects it. It may have a line for the log with which the thread ends.
  explicit DatagramAdapter(const LogCategory& category, const char* farewell = nullptr)
      : category_(category), farewell_(farewell) {}

  UdpSocket& socket() const { return *socket_; }
  /// Hands a datagram to the component above, on the thread; the connection is kept meanwhile.
  virtual void bringUp(Connectable& above, Data& datagram, const SocketAddress& sender);

private:
  const LogCategory& category_;
  const char* const farewell_;
  const std::shared_ptr<UdpSocket> socket_ = std::make_shared<UdpSocket>();  // the thread's as well
  std::unique_ptr<Reader> reader_;
};

}  // namespace kiv
