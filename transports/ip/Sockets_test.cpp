/*
 * Exercises addresses, the tick timer, TCP sockets and the datagram adapter, with DeviceSocket
 * playing the other side. The TCP test leads one connection through its life, and each step relies
 * on the state the one before has left: sending, the device's close, a refused connection, use
 * after closing. In the datagram test an Owner collects what the adapter brings up, and its event
 * tells the test when the text may be compared.
 */
#include <gtest/gtest.h>

#include "framework/base/Guarded.h"
#include "tests/kit/ProductFixture.h"
#include "transports/common/ConnectionStack.h"
#include "transports/common/SharedOwner.h"
#include "transports/ip/DatagramAdapter.h"
#include "transports/ip/ElapsedTimer.h"
#include "transports/ip/PlayedNetwork.h"
#include "transports/ip/TcpSocket.h"
#include "transports/ip/WinSockException.h"

namespace kiv {
namespace {

// Gives an empty string when the step succeeds; exceptions other than WinSockException pass
// through to the test.
template <std::invocable Step>
std::string failureOf(Step step) {
  try {
    step();
    return "";
  } catch (const WinSockException& failure) {
    return failure.toString();
  }
}

TEST(IpAddress, IsANumberInThisComputersOrder) {
  EXPECT_EQ(parseIpAddress("192.168.1.10"), 0xC0A8010A);
  // Text that is no address gives the same number as 255.255.255.255.
  EXPECT_EQ(parseIpAddress("printer"), 0xFFFFFFFF);
  EXPECT_EQ(formatIpAddress(0xC0A8010A), "192.168.1.10");
  SocketAddress address("192.168.1.10", 9100);
  EXPECT_EQ(address.toString(), "192.168.1.10:9100");
  // The record holds network order whatever the computer's own: 9100 is 0x238C, so 23 8C comes
  // first, then the four address bytes.
  EXPECT_EQ(std::string(address.getRecord()->sa_data, 6), "\x23\x8C\xC0\xA8\x01\x0A");
  EXPECT_EQ(address, SocketAddress(0xC0A8010A, 9100));
}

TEST(ElapsedTimer, GoesOnWhereTheTickCountBeginsAnew) {
  EXPECT_EQ(ElapsedTimer::elapsed(0xFFFFFFF0, 0x10), 0x1Fu);
  EXPECT_EQ(ElapsedTimer::elapsed(5, 5), 0u);
}

TEST(TcpSocket, TellsWhatBecameOfAConnection) {
  // Port 0 lets the system choose, so the real port has to be read back from place().
  DeviceSocket listener = DeviceSocket::listener({addressOf(20), 0});
  const SocketAddress device(listener.place().address, listener.place().port);
  TcpSocket socket;
  socket.connect(device);
  DeviceSocket connection = listener.accept();
  Data document("HELLO");
  socket.send(document);
  EXPECT_EQ(document.getAttribute(), 5);
  EXPECT_EQ(document.size(), 5u) << "who writes decides what to do with the rest";
  EXPECT_EQ(connection.receive(), "HELLO");

  // Replacing the device's end closes it, which the next receive must report as an exception and
  // not as empty data.
  connection = DeviceSocket();
  Data received;
  try {
    socket.receive(received);
    ADD_FAILURE();
  } catch (const WinSockException& end) {
    EXPECT_EQ(end.getCode(), 0) << "in good order";
  }
  // With the listener gone too, the same place refuses connections: code 10061.
  listener = DeviceSocket();
  EXPECT_EQ(failureOf([&] { TcpSocket().connect(device); }).find("Socket: WINSOCK(10061) "), 0u);

  socket.close();
  socket.close();
  EXPECT_FALSE(socket.receive(received));
  socket.send(document);
  EXPECT_EQ(document.getStatus(), 10057);
  // The first send left 5 in this attribute, so 0 shows that a failed send resets the count.
  EXPECT_EQ(document.getAttribute(), 0) << "nothing of it may count as printed";
}

/// Notes what comes up, and fails at some of it.
struct Owner : SharedOwner {
  using SharedOwner::doAccept;
  // "bad" throws before it is noted, so it leaves no trace in the text. The event is set after the
  // text has changed; otherwise the test could read it too early.
  void doAccept(Data& data) override {
    std::string text(reinterpret_cast<char*>(data.data()), data.size());
    if (text == "bad") throw Win32Exception("no device", 5);
    received.change([&](std::string& all) { all += text + ";"; });
    if (text == "last") last.set();
  }
  Guarded<std::string> received;
  Event last;
};

struct Adapter : DatagramAdapter {
  Adapter() : DatagramAdapter(category::kVud3Transport) { socket().bind({addressOf(1), 0}); }
  InternetPlace place() const { return {socket().getLocalAddress(), socket().getLocalPort()}; }
  using DatagramAdapter::socket;
};

// Anybody can send anything to a socket. It must not make a transport deaf.
TEST(DatagramAdapter, HearsOnUntilItsConnectionIsTakenApart) {
  auto owner = std::make_shared<Owner>();
  auto made = std::make_unique<Adapter>();
  // Taken before the stack gets the pointer, since `made` is null afterwards.
  Adapter& adapter = *made;
  auto stack = ConnectionStack::make(std::move(made));
  stack->top().setSide(0, owner.get());
  adapter.startReading();
  const InternetPlace host = adapter.place();

  // This socket lasts only for the statement, so nobody is at its port when the question arrives.
  // Windows can report that as an error at a later receive.
  InternetPlace nobody = DeviceSocket::datagrams({addressOf(30), 0}).place();
  Data question("anybody there?");
  adapter.socket().sendTo(question, {nobody.address, nobody.port});
  DeviceSocket device = DeviceSocket::datagrams({addressOf(20), 0});
  for (const std::string& datagram :
       {std::string("first"), std::string(5000, 'x'), std::string("bad"), std::string(), std::string("last")})
    device.sendTo(host, datagram);
  EXPECT_TRUE(owner->last.wait(10'000));
  // The 5000 bytes exceed the limit of 4096 and are lost, "bad" throws, and the empty datagram
  // adds just its semicolon.
  EXPECT_EQ(owner->received.get(), "first;;last;");

  stack.reset();
  EXPECT_NO_THROW(DeviceSocket::datagrams(host)) << "the port is free again";
}

}  // namespace
}  // namespace kiv
