#pragma once
#include "framework/base/Guarded.h"
#include "framework/devices/PrintAdapter.h"
#include "transports/common/Reader.h"
#include "transports/common/ReaderOwner.h"
#include "transports/common/VisitAs.h"
#include "transports/ip/TcpSocket.h"
#include "transports/vud3/connections/Vud3Visitor.h"

namespace kiv {

/// The wire of a channel: a connection over TCP, and the thread that brings up what arrives there. When the device ends
/// a channel that it has granted, the thread tells those above that it is lost.
class Vud3TcpAdapter : public PrintAdapter, public ReaderOwner {
public:
  /// Only the device with that hardware address is connected; empty for any.
  Vud3TcpAdapter(const SocketAddress& device, std::string hardwareAddress)
      : hardwareAddress_(std::move(hardwareAddress)), device_(device) {}
  ~Vud3TcpAdapter() override { doClose(); }

  using PrintAdapter::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Vud3Visitor::doAtVud3TcpAdapter, *this, visitor); }
  /// A closed adapter answers 10057.
  void doWrite(Data& data) override;
  /// Both answer 0 or a Winsock code, and the open 1227 when another device has the address. A connection that is gone
  /// already is closed in good order.
  int doOpen() override;
  int doClose() override;
  void stopReading() override;

  /// Whether the device has granted the channel. With false, whoever is connecting, writing or reading is through with
  /// it at once. Any thread may tell, and none waits for it.
  void setConnected(bool isConnected);
  /// Nothing more is written, and the end of the channel is no loss any more. Answers how many bytes the device may
  /// still take: 0 when it has them all, or its connection has ended.
  size_t endSending();
  /// Of the last granted channel, once it has ended: what the device never got.
  size_t getLost() const { return lost_; }
  /// Waits until the device has all that was written: 0, 1460, or a Winsock code when it never will.
  int waitUntilArrived(DWORD milliseconds);
  /// Where the next open finds the device.
  void setAddress(DWORD address);

private:
  using Connection = std::shared_ptr<TcpSocket>;
  enum Channel { kNone, kGranted, kEnding };

  void connect(const Connection& connection);
  void disconnect(Channel channel);
  void read(ReaderRun& run, TcpSocket& connection);
  void handleReceiverException(ReaderRun& run, int code);

  const std::string hardwareAddress_;
  Guarded<SocketAddress> device_;
  Guarded<Connection> connection_;  // the thread's as well
  Guarded<std::unique_ptr<Reader>> reader_;
  std::atomic<Channel> channel_ = kNone;
  std::atomic<size_t> lost_ = 0;
};

}  // namespace kiv
