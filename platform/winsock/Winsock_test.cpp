/*
 * Drives the network functions as a program would, with a DeviceSocket playing the device at the
 * other end, mostly within one process. A Connection joins a program's stream socket to the device
 * side that accepted it, so a test can act on one side and look at the other. Tests wait for input
 * before the device reads, since what was sent need not have arrived yet. Where a second program
 * or another network is needed, a Computer of its own starts it. Failures appear as winsock codes,
 * as numbers or as text such as "code 10054".
 */
#include <gtest/gtest.h>
#include <iphlpapi.h>
#include <mstcpip.h>

#include <thread>

#include "platform/computer/TestProgram.h"
#include "platform/devices/network/DeviceSocket.h"
#include "platform/sockets/Conversation.h"
#include "platform/winsock/TestSocket.h"

using namespace std::chrono_literals;
using namespace platform;

namespace {

/// A connection, seen from both sides.
struct Connection : Socket {
  // Port 0 lets the system choose a free one, which place() then tells. The base class has opened
  // the program's socket before this.
  DeviceSocket listener = DeviceSocket::listener({ownNetwork(20), 0}, true);
  DeviceSocket device;

  explicit Connection(std::optional<int> mostUnacknowledged = {}) : Socket(SOCK_STREAM) {
    // Set before connecting, so that the limit holds from the first byte.
    if (mostUnacknowledged) {
      EXPECT_EQ(set(SO_SNDBUF, *mostUnacknowledged), 0);
    }
    EXPECT_EQ(connect(listener.place()), 0);
    platform::waitForInput({listener.file()});
    device = listener.accept();
  }
  /// What the device reads until the connection ends, or so much.
  std::string readAll(size_t most = std::string::npos) {
    std::string all;
    while (all.size() < most) {
      platform::waitForInput({device.file()});
      // Asks for no more than is still missing, so that the rest stays unread for the next call.
      auto part = device.receive(nullptr, std::min<size_t>(most - all.size(), 65536));
      // No part means a failure and an empty one the end of the connection. Either way the caller
      // gets what has come so far.
      if (!part || part->empty()) break;
      all += *part;
    }
    return all;
  }
};

}  // namespace

TEST(Winsock, HasItsFunctionsInATableOfItsOwn) {
  for (const char* name : {"WSACleanup", "ntohl", "ntohs", "select", "gethostbyaddr"})
    EXPECT_TRUE(Bound<FARPROC>{name}.get()) << name;
  // A name that is not in the table gives null.
  EXPECT_FALSE(Bound<FARPROC>{"listen"}.get());
  EXPECT_FALSE(GetProcAddress(GetModuleHandleA("kernel32"), "send")) << "it would be everybody's";
  EXPECT_FALSE(GetProcAddress(GetModuleHandleA("netapi32"), "Netbios"));
}

TEST(Winsock, ReadsAndWritesAddresses) {
  const struct {
    const char* text;
    ULONG address;
  } kTexts[] = {{"192.168.1.100", 0x6401A8C0}, {"3232235876", 0x6401A8C0}, {"", INADDR_NONE},
                {"printer", INADDR_NONE},      {"1.2.3.4 x", INADDR_NONE}, {"255.255.255.255", INADDR_NONE}};
  for (auto& [text, address] : kTexts) EXPECT_EQ(winsock.address(text), address) << text;
  EXPECT_STREQ(winsock.text(IN_ADDR{0x6401A8C0}), "192.168.1.100");
}

TEST(Winsock, KnowsTheOwnNetworkInEveryForm) {
  Socket any(SOCK_DGRAM);
  char name[256];
  ASSERT_EQ(winsock.hostName(name, sizeof name), 0);
  HOSTENT* host = winsock.hostByName(name);
  // The list ends with null, so this asks for exactly one address.
  ASSERT_TRUE(host && host->h_addr_list[0] && !host->h_addr_list[1]);
  ULONG own;
  memcpy(&own, host->h_addr_list[0], sizeof own);
  EXPECT_EQ(winsock.htonl(own), ownNetwork(1));
  EXPECT_TRUE(winsock.hostByAddress(host->h_addr_list[0], 4, AF_INET));
  EXPECT_FALSE(winsock.hostByName("nobody.example"));
  EXPECT_EQ(winsock.lastError(), int{WSAHOST_NOT_FOUND});

  // Room for two, so that an unexpected second interface would show in the size.
  INTERFACE_INFO interfaces[2];
  DWORD size = 0;
  ASSERT_EQ(winsock.query(any.handle, SIO_GET_INTERFACE_LIST, nullptr, 0, interfaces, sizeof interfaces,
                          &size, nullptr, nullptr),
            0);
  // One record: 4 bytes of flags and three addresses of 24 each.
  ASSERT_EQ(size, 76u);
  EXPECT_TRUE(interfaces[0].iiFlags & IFF_UP);
  EXPECT_EQ(interfaces[0].iiAddress.AddressIn.sin_addr.s_addr, own);
  EXPECT_EQ(interfaces[0].iiNetmask.AddressIn.sin_addr.s_addr, 0x00FFFFFFu);

  IP_ADAPTER_INFO adapter;
  // One byte too few. The first call fails and puts the needed size here, with which the second
  // one succeeds.
  ULONG room = sizeof adapter - 1;
  EXPECT_EQ(GetAdaptersInfo(&adapter, &room), ERROR_BUFFER_OVERFLOW);
  ASSERT_EQ(GetAdaptersInfo(&adapter, &room), NO_ERROR);
  // The length has to be given, because the literal contains zero bytes.
  EXPECT_EQ(std::string(adapter.Address, adapter.Address + 6), std::string("\2\0\0\0\0\xFE", 6));
  EXPECT_EQ(adapter.IpAddressList.IpAddress.String, Computer::own().address(1));
}

// Runs as a program of its own in the test below, and prints for each address the own address that
// leads there, or the code.
TEST_PROGRAM(router) {
  Socket any(SOCK_DGRAM);
  for (const char* address : {"127.9.0.77", "127.8.1.2", "10.0.0.1"}) {
    SOCKADDR_IN wanted = Socket::recordOf({*platform::addressIn(address), 0}), own{};
    DWORD size = 0;
    int answer = winsock.query(any.handle, SIO_ROUTING_INTERFACE_QUERY, &wanted, sizeof wanted, &own,
                               sizeof own, &size, nullptr, nullptr);
    printf("%s ", answer ? std::to_string(winsock.lastError()).c_str() : winsock.text(own.sin_addr));
  }
  return 0;
}

TEST(Winsock, FindsTheAddressThatLeadsSomewhere) {
  Computer computer;
  computer.set("interface", "127.7.0.1/255.255.255.0");
  computer.add("interface", "127.9.0.1/255.255.255.0   # a second one");
  computer.set("route", "127.8.0.0/255.255.0.0 127.7.0.1");
  auto router = computer.start("router");
  EXPECT_EQ(router.wait(), 0u);
  EXPECT_EQ(router.output(), "127.9.0.1 127.7.0.1 10051 ");
}

TEST(Winsock, CarriesDatagramsWithTheOwnAddress) {
  auto device = DeviceSocket::datagrams({ownNetwork(20), 0});
  Socket socket(SOCK_DGRAM);
  // The socket was not bound; sending gives it the address and port that the device sees.
  EXPECT_EQ(socket.sendTo(device.place(), "query"), 5);
  InternetPlace sender;
  platform::waitForInput({device.file()});
  EXPECT_EQ(device.receive(&sender), "query");
  EXPECT_EQ(sender, socket.place());
  EXPECT_EQ(sender.address, ownNetwork(1));

  // All three are sent before the first is read, to show that each call takes one whole datagram.
  device.sendTo(sender, "a long answer");
  device.sendTo(sender, "");
  device.sendTo(sender, "more");
  // Five bytes of room for thirteen give WSAEMSGSIZE. The rest is dropped, so the next call gets
  // the empty datagram and not the tail of this one.
  EXPECT_EQ(socket.receive(5), "code 10040");
  EXPECT_EQ(socket.receive(), "") << "an empty one counts";
  char buffer[8];
  SOCKADDR_IN from{};
  int size = sizeof from;
  EXPECT_EQ(
      winsock.receiveFrom(socket.handle, buffer, sizeof buffer, 0, reinterpret_cast<SOCKADDR*>(&from), &size),
      4);
  EXPECT_EQ(from.sin_addr.s_addr, winsock.htonl(device.place().address));
}

TEST(Winsock, ReachesOnlyTheOwnNetworkAndAllOfItOnlyWhenAllowed) {
  const InternetPlace all{ownNetwork(255), 5353};
  Socket socket(SOCK_DGRAM);
  // A broadcast needs SO_BROADCAST first, and connecting to that address is refused in the same
  // way.
  EXPECT_EQ(socket.sendTo(all, "x"), int{WSAEACCES});
  EXPECT_EQ(socket.connect(all), int{WSAEACCES});
  EXPECT_EQ(socket.sendTo({*platform::addressIn("192.0.2.1"), 9}, "x"), int{WSAENETUNREACH});
  auto device = DeviceSocket::datagrams(all);
  EXPECT_EQ(socket.set(SO_BROADCAST, 1), 0);
  EXPECT_EQ(socket.sendTo(all, "x"), 1);
  platform::waitForInput({device.file()});
  EXPECT_EQ(device.receive(), "x");
  // Even the usual loopback address is outside the computer's own network.
  EXPECT_EQ(Socket(SOCK_STREAM).connect({*platform::addressIn("127.0.0.1"), 9}), int{WSAENETUNREACH});
  // An address within the network, but not one of this computer's.
  EXPECT_EQ(Socket(SOCK_STREAM).bind({ownNetwork(2), 0}), int{WSAEADDRNOTAVAIL});
}

// Someone has said that the port of an earlier datagram was closed. The next one must go out all the same.
TEST(Winsock, SendsAgainToAPortThatWasClosed) {
  auto device = DeviceSocket::datagrams({ownNetwork(20), 0});
  const InternetPlace place = device.place();
  // Closes the port, while "place" keeps its number for later.
  device = DeviceSocket();
  Socket socket(SOCK_DGRAM);
  EXPECT_EQ(socket.connect(place), 0);
  EXPECT_EQ(socket.send("lost"), 4);
  // The refusal of "lost" is told by the next receive, as WSAECONNRESET.
  EXPECT_EQ(socket.receive(), "code 10054");
  EXPECT_EQ(socket.send("lost too"), 8);
  device = DeviceSocket::datagrams(place);
  // Nobody has received since "lost too", so its refusal may still be pending. This send has to
  // get past it.
  EXPECT_EQ(socket.send("here"), 4);
  platform::waitForInput({device.file()});
  EXPECT_EQ(device.receive(), "here");
}

TEST(Winsock, TellsHowAConnectionEnds) {
  {
    Connection ended;
    ended.device.sendAll("last words");
    // An orderly end: what was sent before is still read, and then come empty answers.
    ended.device = DeviceSocket();
    EXPECT_EQ(ended.receive(), "last words");
    EXPECT_EQ(ended.receive(), "");
  }
  Connection reset;
  // A reset, in contrast, is an error for receiving and sending alike, and leaves nothing to shut
  // down.
  reset.device.reset();
  EXPECT_EQ(reset.receive(), "code 10054");
  EXPECT_EQ(reset.send("x"), int{WSAECONNRESET});
  EXPECT_EQ(Socket::codeOf(winsock.shutdown(reset.handle, SD_SEND)), int{WSAENOTCONN});
  Connection closing;
  // Ends the program's direction alone. The device reads an end, and further sends fail on this
  // side.
  EXPECT_EQ(winsock.shutdown(closing.handle, SD_SEND), 0);
  EXPECT_EQ(closing.readAll(), "");
  EXPECT_EQ(closing.send("x"), int{WSAESHUTDOWN});
}

TEST(Winsock, GivesUpAConnectThatNobodyAnswers) {
  auto listener = DeviceSocket::listener({ownNetwork(20), 0});
  const InternetPlace place = listener.place();
  listener = DeviceSocket();
  EXPECT_EQ(Socket(SOCK_STREAM).connect(place), int{WSAECONNREFUSED});

  // A listener whose queue is full does not answer at all.
  listener = DeviceSocket::listener({ownNetwork(20), 0});
  std::vector<std::unique_ptr<Socket>> waiting;
  ULONG yes = 1;
  // More than the queue takes. These sockets do not wait, so the loop gets through at once.
  for (int i = 0; i < 20; ++i) {
    waiting.push_back(std::make_unique<Socket>(SOCK_STREAM));
    winsock.control(waiting.back()->handle, FIONBIO, &yes);
    EXPECT_EQ(waiting.back()->connect(listener.place()), int{WSAEWOULDBLOCK});
  }
  // At this speed the 21 seconds of the program's clock pass in about a fifth of a second.
  // GetTickCount follows the same clock.
  Computer::own().setClockSpeed(100);
  DWORD start = GetTickCount();
  EXPECT_EQ(Socket(SOCK_STREAM).connect(listener.place()), int{WSAETIMEDOUT});
  EXPECT_GE(GetTickCount() - start, 21'000u);
  // The tests of this process share the computer, so the speed has to be put back.
  Computer::own().setClockSpeed(1);
}

TEST(Winsock, CloseEndsWhatOtherThreadsWaitFor) {
  auto full = DeviceSocket::listener({ownNetwork(20), 0});
  std::vector<std::unique_ptr<Socket>> waiting;
  ULONG yes = 1;
  // Fills the queue of the listener, so that the later connect in a thread stays waiting.
  for (int i = 0; i < 20; ++i) {
    waiting.push_back(std::make_unique<Socket>(SOCK_STREAM));
    winsock.control(waiting.back()->handle, FIONBIO, &yes);
    waiting.back()->connect(full.place());
  }
  Socket datagrams(SOCK_DGRAM), connecting(SOCK_STREAM);
  // Gives the socket a port, so that its receive has something to wait at.
  datagrams.bind();
  Connection reading, writing, printing(0);
  // More than the buffers of both sides hold, so that sending has to wait while nobody reads.
  const std::string much(20'000'000, 'x');
  // Each thread writes an element of its own, and they are read after the join, so no lock is
  // needed.
  std::string answers[5];
  std::vector<std::thread> threads;
  threads.emplace_back([&] { answers[0] = datagrams.receive(); });
  threads.emplace_back([&] { answers[1] = reading.receive(); });
  threads.emplace_back([&] { answers[2] = std::to_string(connecting.connect(full.place())); });
  threads.emplace_back([&] { answers[3] = std::to_string(writing.send(much)); });
  threads.emplace_back([&] { answers[4] = std::to_string(printing.send(much)); });
  // Nobody can see that a thread waits in a call. And the device takes two segments, each acknowledged up to 200 ms
  // late.
  std::this_thread::sleep_for(700ms);
  auto before = std::chrono::steady_clock::now();
  for (Socket* socket :
       std::initializer_list<Socket*>{&datagrams, &reading, &connecting, &writing, &printing})
    EXPECT_EQ(winsock.close(socket->handle), 0);
  for (auto& thread : threads) thread.join();
  EXPECT_LT(std::chrono::steady_clock::now() - before, 2s);
  // 10004 is WSAEINTR, the answer to a wait that was cut short by a close.
  EXPECT_EQ(answers[0], "code 10004");
  EXPECT_EQ(answers[1], "code 10004");
  EXPECT_EQ(answers[2], "10004");
  EXPECT_LT(std::stoul(answers[3]), much.size());
  // What was reported is what arrived, to the byte.
  EXPECT_EQ(std::to_string(printing.readAll().size()), answers[4]);
  EXPECT_EQ(datagrams.send("x"), int{WSAENOTSOCK});
}

TEST(Winsock, AcknowledgedSendWaitsForTheDevice) {
  Connection printing(0);
  // Returns though the device has read nothing: the system at the other end acknowledges what it
  // has taken into its buffer.
  EXPECT_EQ(printing.send("small"), 5);
  std::string document(300'000, 'x');
  std::atomic<bool> isSent = false;
  std::thread writer([&] {
    EXPECT_EQ(printing.send(document), int(document.size()));
    isSent = true;
  });
  // These include the five bytes of "small". Of 300,005 bytes 200,005 remain, which the second
  // reading takes exactly.
  EXPECT_EQ(printing.readAll(100'000).size(), 100'000u);
  std::this_thread::sleep_for(50ms);
  EXPECT_FALSE(isSent) << "two thirds lie on this side";
  EXPECT_EQ(printing.readAll(200'005).size(), 200'005u);
  writer.join();
}

// When the printer resets in mid-document, the rest has to come again. Its last segment may have got no
// acknowledgement any more.
TEST(Winsock, AcknowledgedSendCountsWhatArrivedBeforeAReset) {
  Connection printing(0);
  std::atomic<int> sent = 0;
  std::thread writer([&] { sent = printing.send(std::string(3'000'000, 'x')); });
  printing.readAll(1'000'000);
  // Comes while the writer is still waiting in its send, which then has to answer how much
  // arrived.
  printing.device.reset();
  writer.join();
  // The device has read a million bytes, but the last of them may be unacknowledged, hence the
  // allowance.
  EXPECT_GT(sent, 1'000'000 - 65'536);
  EXPECT_LT(sent, 3'000'000);
  EXPECT_EQ(printing.send("x"), int{WSAECONNRESET});
  // Which code it is does not matter here.
  EXPECT_EQ(printing.receive().substr(0, 5), "code ");
}

// So a printer that is far away gets its data without a pause behind each write, and no byte is lost unnoticed.
TEST(Winsock, LimitedSendLeavesSomeUnderWayAndTellsWhatWasLost) {
  constexpr int kMost = 65'536, kSize = 1'000'000;
  Connection printing(kMost);
  auto getInFlight = [&] {
    TCP_INFO_v0 info{};
    DWORD form = 0, size = 0;
    EXPECT_EQ(winsock.query(printing.handle, SIO_TCP_INFO, &form, sizeof form, &info, sizeof info, &size,
                            nullptr, nullptr),
              0);
    return static_cast<int>(info.BytesInFlight);
  };
  // Just as much as may stay unacknowledged, so this send does not have to wait.
  EXPECT_EQ(printing.send(std::string(kMost, 'x')), kMost) << "nobody has read anything";
  std::thread writer([&] { EXPECT_EQ(printing.send(std::string(kSize, 'x')), kSize); });
  // Of the 1,065,536 bytes this leaves 65,536 unread. That is within the limit, so the writer can
  // finish.
  EXPECT_EQ(printing.readAll(kSize).size(), size_t{kSize});
  writer.join();
  EXPECT_LE(getInFlight(), kMost);
  EXPECT_GT(getInFlight(), 0);
  printing.device.reset();
  // Makes the socket notice the reset. The number of unacknowledged bytes must outlast it, for it
  // tells the program how much may be lost.
  printing.receive();
  EXPECT_LE(getInFlight(), kMost);
  EXPECT_GT(getInFlight(), 0);
}

TEST(Winsock, SelectsWhatIsReady) {
  Connection one, other;
  FD_SET readable{2, {one.handle, other.handle}}, writable{1, {other.handle}};
  TIMEVAL none{0, 0};
  EXPECT_EQ(winsock.select(0, &readable, nullptr, nullptr, &none), 0);
  EXPECT_EQ(readable.fd_count, 0u);
  one.device.sendAll("x");
  // The last call emptied the set, so it is filled again. The ready socket now stands second and
  // has to move to the front.
  readable = {2, {other.handle, one.handle}};
  // A short pause for the byte to arrive. Without it the next call could return for the writable
  // socket alone.
  platform::waitForInput({}, platform::Deadline(10));
  // One readable and one writable socket. No limit is given, but something is ready.
  EXPECT_EQ(winsock.select(0, &readable, &writable, nullptr, nullptr), 2);
  EXPECT_EQ(readable.fd_count, 1u);
  EXPECT_EQ(readable.fd_array[0], one.handle);
  ULONG count = 0;
  EXPECT_EQ(winsock.control(one.handle, FIONREAD, &count), 0);
  EXPECT_EQ(count, 1u);
}

TEST(Winsock, RefusesNonsense) {
  EXPECT_EQ(winsock.socket(23, SOCK_STREAM, 0), INVALID_SOCKET);
  EXPECT_EQ(winsock.close(INVALID_SOCKET), SOCKET_ERROR);
  // Signalled from the start, so the wait below succeeds at once if the handle is still open.
  HANDLE event = CreateEventA(nullptr, TRUE, TRUE, nullptr);
  EXPECT_EQ(winsock.close(reinterpret_cast<SOCKET>(event)), SOCKET_ERROR) << "no socket";
  EXPECT_EQ(WaitForSingleObject(event, 0), WAIT_OBJECT_0) << "and still open";
  CloseHandle(event);
  Socket socket(SOCK_STREAM);
  SOCKADDR_IN record = Socket::recordOf({ownNetwork(1), 0});
  // One byte less than the record has.
  EXPECT_EQ(Socket::codeOf(winsock.bind(socket.handle, reinterpret_cast<SOCKADDR*>(&record), 15)),
            int{WSAEFAULT});
  EXPECT_EQ(socket.set(0x1234, 1), int{WSAENOPROTOOPT});
  // 10057 is WSAENOTCONN: a stream socket has nothing to receive before it is connected.
  EXPECT_EQ(socket.receive(), "code 10057");
}

TEST(Ping, EndsEarlyOnlyWhenTheAddressAnswers) {
  Computer computer;
  computer.add("alive", computer.address(99));
  computer.setClockSpeed(50);
  std::string line = "ping -w 8000 -n 1 ";
  DWORD start = GetTickCount();
  EXPECT_EQ(computer.start(line + computer.address(99)).wait(), 0u);
  EXPECT_EQ(computer.start(line + computer.address(98)).wait(), 1u);
  EXPECT_EQ(computer.start(line + "192.0.2.1").wait(), 1u);
  // The two pings without an answer wait 8000 ms each on a clock 50 times as fast, so at least 320
  // ms pass here. The first, which is answered, adds no required time.
  EXPECT_GE(GetTickCount() - start, 2 * 8000u / 50);
}

TEST(WinsockOnLan, ReachesEverybodyWithOneBroadcast) {
  const InternetPlace all{ownNetwork(255), 5353};
  auto device = DeviceSocket::datagrams(all);
  Socket socket(SOCK_DGRAM);
  EXPECT_EQ(socket.sendTo(all, "x"), int{WSAEACCES});
  EXPECT_EQ(socket.set(SO_BROADCAST, 1), 0);
  EXPECT_EQ(socket.sendTo(all, "x"), 1);
  InternetPlace sender;
  waitForInput({device.file()});
  EXPECT_EQ(device.receive(&sender), "x");
  // Holds only where the computer has this address, so the test needs a network set up that way.
  EXPECT_EQ(textOfAddress(sender.address), "192.168.1.10");
}
