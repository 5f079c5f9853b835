// A server in this process, called through the runtime's own client and with packets written by hand.

#include <gmock/gmock.h>
#include <sys/stat.h>
#include <windows.h>

#include <atomic>
#include <fstream>
#include <future>
#include <thread>

#include "platform/computer/Growth.h"
#include "platform/computer/RpcPeer.h"
#include "platform/computer/TestProgram.h"

using namespace platform;
using namespace std::chrono_literals;
using testing::EndsWith;
using testing::MatchesRegex;
using testing::StartsWith;

namespace {

// The values index kStubs and are the operation numbers on the wire, so both lists keep one order.
enum Operation : UINT { kEcho, kDouble, kHold, kWhere, kStop };

std::atomic<int> held = 0;
std::atomic<bool> isHolding = false;
std::atomic<RPC_BINDING_HANDLE> self = nullptr;

// I_RpcGetBuffer puts another buffer into the message, sized by BufferLength. The length has to be
// set before, and whatever is needed of the request has to be read before.
void reply(RPC_MESSAGE* message, ULONG number) {
  message->BufferLength = 4;
  I_RpcGetBuffer(message);
  ndr::Writer(message->Buffer).number(number);
}

int isLocal(RPC_BINDING_HANDLE caller, ULONG = 0, RPC_STATUS* = nullptr) {
  UINT answer = 7;
  I_RpcBindingIsClientLocal(caller, &answer);
  return static_cast<int>(answer);
}

constexpr RPC_DISPATCH_FUNCTION kStubs[] = {
    [](RPC_MESSAGE* message) {
      // The pointer is kept because message->Buffer changes in the next line; BufferLength stays,
      // so the reply is as long as the request.
      const void* request = message->Buffer;
      I_RpcGetBuffer(message);
      memcpy(message->Buffer, request, message->BufferLength);
    },
    [](RPC_MESSAGE* message) {
      constexpr BYTE kFormat[] = {FC_IN_PARAM_BASETYPE,     FC_IGNORE, FC_IN_PARAM_BASETYPE, FC_LONG,
                                  FC_RETURN_PARAM_BASETYPE, FC_LONG};
      MIDL_STUB_MESSAGE stub;
      NdrServerInitializeNew(message, &stub, nullptr);
      NdrConvert(&stub, kFormat);
      reply(message, 2 * ndr::Reader(stub.Buffer, 4).number());
    },
    [](RPC_MESSAGE* message) {
      ++held;
      isHolding.wait(true);
      reply(message, 0x77);
    },
    [](RPC_MESSAGE* message) { reply(message, static_cast<ULONG>(isLocal(message->Handle))); },
    [](RPC_MESSAGE* message) { reply(message, static_cast<ULONG>(RpcMgmtStopServerListening(self))); },
};
constexpr RPC_DISPATCH_TABLE kTable = {std::size(kStubs), kStubs};
constexpr RPC_SERVER_INTERFACE kToy = {
    {{0x11223344, 0x5566, 0x7788, {1, 2, 3, 4, 5, 6, 7, 8}}, {1, 2}}, NDR_TRANSFER_SYNTAX, &kTable};

const std::string kToyId = "44 33 22 11 66 55 88 77 01 02 03 04 05 06 07 08 ";
const std::string kNdr = "04 5D 88 8A EB 1C C9 11 9F E8 08 00 2B 10 48 60 02 00 00 00";
// These are 72 bytes (48 hex): 16 of header, 12 up to the count, 4 for context 0 with one syntax,
// 20 for the interface in version 1.0 and 20 for NDR. The toy has version 1.2, which also serves
// those who want an older minor version.
const std::string kBind =
    "05 00 0B 03 10 00 00 00 48 00 00 00 01 00 00 00 D0 16 D0 16 00*4 01 00 00 00 00 00 01 00 " + kToyId +
    "01 00 00 00 " + kNdr;

// A packet of 24 bytes without data, on context 0 and as call 2. The operation is pasted in as one
// digit, so it must be below 10.
std::string request(Operation operation) {
  return "05 00 00 03 10 00 00 00 18 00 00 00 02 00 00 00 00*4 00 00 0" + std::to_string(operation) + " 00";
}

// Takes effect once in a process: the server is a single object there, and a second registration
// of kToy would fail with RPC_S_TYPE_ALREADY_REGISTERED. The tests share the ports and the entry.
void offer() {
  static RPC_BINDING_VECTOR* bindings;
  if (bindings) return;
  ASSERT_EQ(RpcServerUseProtseqA("ncacn_ip_tcp", 10, nullptr), RPC_S_OK);
  ASSERT_EQ(RpcServerRegisterIf(&kToy, nullptr, nullptr), RPC_S_OK);
  ASSERT_EQ(RpcServerInqBindings(&bindings), RPC_S_OK);
  ASSERT_EQ(RpcEpRegisterA(&kToy, bindings, nullptr, nullptr), RPC_S_OK);
  self = bindings->BindingH[0];
}

/// With the runtime's client. The reply takes the place of the data.
RPC_STATUS call(const std::string& computer, UINT operation, std::string& data,
                RPC_IF_HANDLE interface = &kToy) {
  RPC_MESSAGE message{nullptr, 0, nullptr, static_cast<UINT>(data.size()), operation, &interface->InterfaceId,
                      nullptr};
  RPC_STATUS status = RpcBindingFromStringBindingA(("ncacn_ip_tcp:" + computer).c_str(), &message.Handle);
  if (!status) status = RpcEpResolveBinding(message.Handle, interface);
  if (!status) status = I_RpcGetBuffer(&message);
  if (!status) data.copy(static_cast<char*>(message.Buffer), data.size());
  if (!status) status = I_RpcSendReceive(&message);
  if (!status) data.assign(static_cast<char*>(message.Buffer), message.BufferLength);
  I_RpcFreeBuffer(&message);
  RpcBindingFree(&message.Handle);
  return status;
}

template <class Condition>
bool comesTrue(Condition condition) {
  // Looks for at least 60 seconds, 12000 times 5 ms, and stops as soon as the condition holds. It
  // is evaluated once more for the result, so it should stay true once it is.
  for (int look = 0; look < 12000 && !condition(); ++look) std::this_thread::sleep_for(5ms);
  return condition();
}

// Each test gets a listening server with ten call slots, on ports that the process shares. Calls
// of kHold block until letGo, which a test may call early and TearDown calls anyway.
class Rpc : public testing::Test {
protected:
  void SetUp() override {
    offer();
    RpcMgmtSetAuthorizationFn(isLocal);
    held = 0;
    isHolding = true;
    listening_ = std::async(std::launch::async, [] { return RpcServerListen(1, 10, FALSE); });
    // The ports have been open since offer, so this bind can wait in the machine's queue until the
    // listener takes it; its answer shows that the loop is running.
    bound();
  }
  void TearDown() override {
    // Held calls must end first, because RpcServerListen returns only when the last connection is
    // gone. The result of the stop is ignored, as a test may have stopped the server itself.
    letGo();
    RpcMgmtStopServerListening(nullptr);
    EXPECT_EQ(listening_.get(), RPC_S_OK);
  }

  static void letGo() {
    isHolding = false;
    isHolding.notify_all();
  }
  static RpcPeer peer(int from = 1) {
    return {Computer::own(), kToy.InterfaceId, Computer::own().address(from)};
  }
  static RpcPeer bound(int from = 1) {
    RpcPeer made = peer(from);
    EXPECT_THAT(made.ask(kBind), EndsWith("01 00 00 00 00 00 00 00 " + kNdr));
    return made;
  }
  bool listens() { return listening_.wait_for(100ms) == std::future_status::timeout; }

  std::future<RPC_STATUS> listening_;
};

TEST_F(Rpc, CarriesCallsOfAnyLengthUpToItsLimit) {
  // 5816 bytes fill one packet of 5840 exactly, 5817 need a second, and 65536 is kLongestCall.
  for (size_t size : {0, 1, 5816, 5817, 65536}) {
    std::string sent(size, '\0');
    // The pattern repeats after 251 bytes, which does not divide 5816, so pieces that are swapped
    // or lost change the data.
    for (size_t i = 0; i < size; ++i) sent[i] = static_cast<char>(i % 251);
    std::string data = sent;
    EXPECT_EQ(call("", kEcho, data), RPC_S_OK) << size;
    EXPECT_TRUE(data == sent) << size;
  }
  std::string data(65537, 'x');
  EXPECT_EQ(call("", kEcho, data), RPC_S_OUT_OF_RESOURCES);
}

TEST_F(Rpc, TellsClientsWhyNot) {
  std::string none;
  RPC_CLIENT_INTERFACE newer = kToy, other = kToy;
  // Version 1.3 is asked of a server that has 1.2. The entry is found but the interface is
  // refused, so the error differs from that for a foreign GUID, which has no entry at all.
  ++newer.InterfaceId.SyntaxVersion.MinorVersion;
  ++other.InterfaceId.SyntaxGUID.Data1;
  EXPECT_EQ(call("", 5, none), RPC_S_PROCNUM_OUT_OF_RANGE);
  EXPECT_EQ(call("", kDouble, none), RPC_X_BAD_STUB_DATA);
  EXPECT_EQ(call("", kEcho, none, &newer), RPC_S_UNKNOWN_IF);
  EXPECT_EQ(call("", kEcho, none, &other), EPT_S_NOT_REGISTERED);
  EXPECT_EQ(call("NOBODY", kEcho, none), RPC_S_SERVER_UNAVAILABLE);
  EXPECT_EQ(call("PC[135]", kEcho, none), RPC_S_INVALID_STRING_BINDING);

  // A FIFO in the entry's place: opening one for reading normally blocks as long as nobody writes,
  // and the lookup must come back all the same.
  ASSERT_EQ(
      mkfifo((Computer::own().root() / "run/rpc/{11223345-5566-7788-0102-030405060708}.1").c_str(), 0666), 0);
  EXPECT_EQ(call("", kEcho, none, &other), EPT_S_NOT_REGISTERED);
}

TEST_F(Rpc, JudgesEachOffer) {
  RpcPeer client = peer();
  EXPECT_THAT(client.ask(request(kEcho)), EndsWith("03 00 01 1C 00 00 00 00")) << "before a bind";
  // Too new; in a syntax that nobody knows; in that one or NDR.
  std::string offers = "00 00 01 00 " + kToyId + "01 00 03 00 " + kNdr + " 01 00 01 00 " + kToyId +
                       "01 00 00 00 33*20 02 00 02 00 " + kToyId + "01 00 02 00 33*20 " + kNdr;
  // The packet has 180 bytes (B4): 28 before the offers, two offers of 44 and one of 64 with its
  // second syntax. The verdicts keep the order of the offers: no interface, no syntax, accepted.
  // The client's limit of 2048 returns as the size that the server sends.
  EXPECT_THAT(
      client.ask("05 00 0B 03 10 00 00 00 B4 00 00 00 01 00 00 00 FF FF 00 08 00*4 03 00 00 00 " + offers),
      MatchesRegex("05 00 0C 03 10 00 00 00 6C 00 00 00 01 00 00 00 00 08 D0 16 (.. ){12}03 00 00 00 "
                   "02 00 01 00 (00 ){20}02 00 02 00 (00 ){20}00 00 00 00 " +
                   kNdr));
  EXPECT_THAT(client.ask(request(kEcho)), EndsWith("03 00 01 1C 00 00 00 00")) << "context 0 was refused";

  // It takes 2048 bytes at a time.
  EXPECT_THAT(client.ask("05 00 00 03 10 00 00 00 18 08 00 00 02 00 00 00 00*4 02 00 00 00 AB*2048"),
              StartsWith("05 00 02 01 10 00 00 00 00 08 00 00 02 00 00 00 00 08 00 00 02 00 00 00 AB"));
  EXPECT_THAT(client.receive(), MatchesRegex("05 00 02 02 10 00 00 00 30 00 (.. ){14}(AB ){23}AB"));

  std::string alter = kBind;
  // Position 6 is the third byte, the type. The answer has only 56 bytes since it names no port,
  // and context 0, refused before, is now accepted.
  EXPECT_THAT(client.ask(alter.replace(6, 2, "0E")), MatchesRegex("05 00 0F 03 10 00 00 00 38 .*" + kNdr));
  EXPECT_THAT(client.ask(request(kWhere)), EndsWith("01 00 00 00"));
}

TEST_F(Rpc, UnderstandsBigEndianCallers) {
  RpcPeer client = peer();
  // Sizes, contexts and versions are turned round here, while the last eight bytes of a GUID are
  // not. The answers come in little-endian all the same: below, 0x180 is doubled to 0x300 and
  // arrives as 00 03 00 00.
  EXPECT_THAT(client.ask("05 00 0B 03 00*4 00 48 00 00 00 00 00 01 16 D0 16 D0 00*4 01 00 00 00 00 07 01 00 "
                         "11 22 33 44 55 66 77 88 01 02 03 04 05 06 07 08 00 02 00 01 "
                         "8A 88 5D 04 1C EB 11 C9 9F E8 08 00 2B 10 48 60 00 00 00 02"),
              EndsWith("00 00 00 00 " + kNdr));
  // With an object, for which nobody cares.
  EXPECT_EQ(client.ask("05 00 00 83 00*4 00 2C 00 00 00 00 01 06 00*4 00 07 00 01 EE*16 00 00 01 80"),
            "05 00 02 03 10 00 00 00 1C 00 00 00 06 01 00 00 04 00 00 00 07 00 00 00 00 03 00 00");
}

TEST_F(Rpc, HangsUpOnWhatIsNoPacketOrOutOfTurn) {
  auto piece = [](const char* flags, const char* call = "02") {
    return std::string("05 00 00 ") + flags + " 10 00 00 00 D0 16 00 00 " + call +
           " 00 00 00 FF*4 00*4 00*5816 ";
  };
  // Twelve pieces of 5816 bytes make 69792; after eleven it is 63976, still under 65536, so the
  // last one breaks the limit.
  std::string tooLong = piece("01");
  for (int i = 0; i < 11; ++i) tooLong += piece("00");
  const std::pair<const char*, std::string> kCases[] = {
      {"another version", "04 00 00 03 10 00 00 00 18 00 00 00 02 00 00 00 00*8"},
      {"no order of bytes", "05 00 00 03 20 00 00 00 18 00 00 00 02 00 00 00 00*8"},
      {"15 bytes", "05 00 00 03 10 00 00 00 0F 00 00 00 02 00 00 00"},
      {"5841 bytes", "05 00 00 03 10 00 00 00 D1 16 00 00 02 00 00 00"},
      {"credentials", "05 00 00 03 10 00 00 00 30 00 10 00 02 00 00 00 00*32"},
      {"half a request", "05 00 00 03 10 00 00 00 14 00 00 00 02 00 00 00 00*4"},
      {"half an object", "05 00 00 83 10 00 00 00 20 00 00 00 02 00 00 00 00*16"},
      {"offers that are not there",
       "05 00 0E 03 10 00 00 00 1C 00 00 00 02 00 00 00 D0 16 D0 16 00*4 FF 00*3"},
      {"a response", "05 00 02 03 10 00 00 00 18 00 00 00 02 00 00 00 00*8"},
      {"a second bind", kBind},
      {"no first piece", piece("02")},
      {"two first pieces", piece("01") + piece("03")},
      {"a piece of another call", piece("01") + piece("02", "03")},
      {"more than 64 KB", tooLong},
  };
  // With the clock standing still, the end of a connection comes from the packets and not from
  // patience running out.
  Computer::own().setClockSpeed(0);
  for (const auto& [name, packets] : kCases) EXPECT_EQ(bound().ask(packets), "end") << name;
  Computer::own().setClockSpeed(1);

  // Type 13 hex drops the begun request; without that the next first piece would be out of turn
  // and end the connection.
  std::string orphaned = "05 00 13 03 10 00 00 00 10 00 00 00 02 00 00 00 ";
  EXPECT_THAT(bound().ask(piece("01") + orphaned + request(kWhere)), EndsWith("01 00 00 00"));
}

TEST_F(Rpc, KeepsNothingOfThoseWhoHaveGone) {
  long before = countThreadsAndFiles();
  // No stop among the operations that chance finds.
  RpcMgmtSetAuthorizationFn(nullptr);
  // Random packets may hit kHold, whose thread would otherwise stay.
  letGo();
  RpcPeer::talkNonsense(Computer::own(), kToy.InterfaceId, kBind, request(kEcho), 500);
  // Fewer than before is fine, as the connection of SetUp may still have been counted.
  EXPECT_TRUE(comesTrue([&] { return countThreadsAndFiles() <= before; }));
}

TEST_F(Rpc, Has64ConnectionsAndGivesEach30Seconds) {
  Computer::own().setClockSpeed(0);
  std::vector<RpcPeer> crowd;
  while (crowd.size() < 64) crowd.push_back(bound());
  RpcPeer late = peer();
  late.send(kBind);
  // The 65th connection is made by the machine's queue, but the server does not accept it before
  // one of the 64 goes.
  EXPECT_EQ(late.receive(200ms), "silence");
  crowd.pop_back();
  EXPECT_THAT(late.receive(), EndsWith(kNdr));

  // A byte now and then does not win any time.
  Computer::own().jumpClock(29s);
  // Three bytes after 29 seconds do not renew the deadline, which covers the whole packet: one
  // second later this connection ends like the one that stayed silent.
  crowd[0].send("05 00 00");
  EXPECT_EQ(crowd[0].receive(100ms), "silence");
  Computer::own().jumpClock(1s);
  EXPECT_EQ(crowd[0].receive(), "end");
  EXPECT_EQ(crowd[1].receive(), "end");
  Computer::own().setClockSpeed(1);
}

TEST_F(Rpc, RunsTenCallsAndLetsTheNextWait) {
  std::vector<RpcPeer> callers;
  while (callers.size() < 11) callers.emplace_back(bound()).send(request(kHold));
  ASSERT_TRUE(comesTrue([] { return held >= 10; }));
  std::this_thread::sleep_for(100ms);
  EXPECT_EQ(held, 10);
  letGo();
  for (RpcPeer& caller : callers) EXPECT_THAT(caller.receive(), EndsWith("77 00 00 00"));
}

TEST_F(Rpc, IsStoppedFromInsideTheTenthCallAndEndsAfterTheOthers) {
  std::vector<RpcPeer> callers;
  while (callers.size() < 9) callers.emplace_back(bound()).send(request(kHold));
  ASSERT_TRUE(comesTrue([] { return held == 9; }));
  RpcPeer idle = bound();
  // Nine calls are held, so the stop takes the last free slot. An idle connection is dropped at
  // once, while listen goes on waiting for the nine.
  EXPECT_THAT(bound().ask(request(kStop)), MatchesRegex("05 00 02 .* 00 00 00 00"));
  EXPECT_EQ(idle.receive(), "end");
  EXPECT_TRUE(listens());
  letGo();
  listening_.wait();
  for (RpcPeer& caller : callers) EXPECT_THAT(caller.receive(), EndsWith("77 00 00 00"));
  EXPECT_EQ(RpcMgmtStopServerListening(nullptr), RPC_S_NOT_LISTENING);
}

TEST_F(Rpc, WaitsForNobodyForEver) {
  auto client = std::async(std::launch::async, [] {
    std::string none;
    return call("", kHold, none);
  });
  ASSERT_TRUE(comesTrue([] { return held == 1; }));
  // It asks and asks, and never reads.
  auto deaf = std::async(std::launch::async, [caller = bound()]() mutable {
    // Each round asks for an echo of 5816 bytes and leaves it unread, until the server can send no
    // more and hangs up. The count only keeps the test finite.
    for (int round = 0; round < 100000; ++round)
      if (!caller.send("05 00 00 03 10 00 00 00 D0 16 00 00 02 00 00 00 00*5824")) return true;
    return false;
  });
  std::this_thread::sleep_for(300ms);
  Computer::own().setClockSpeed(300);
  EXPECT_EQ(client.get(), RPC_S_CALL_FAILED);
  EXPECT_TRUE(deaf.get());
  Computer::own().setClockSpeed(1);
}

// ---- between computers ----

TEST_PROGRAM(toyserver) {
  offer();
  RpcMgmtSetAuthorizationFn(isLocal);
  return static_cast<uint32_t>(RpcServerListen(1, 10, FALSE));
}

/// Says where the server takes it to be, and asks it to stop.
TEST_PROGRAM(toyclient) {
  std::string computer = words.size() > 1 ? words[1] : "", where;
  RPC_BINDING_HANDLE server;
  if (RPC_STATUS status = call(computer, kWhere, where)) return static_cast<uint32_t>(status);
  fputs(where[0] ? "here" : "elsewhere", stdout);
  RpcBindingFromStringBindingA(("ncacn_ip_tcp:" + computer).c_str(), &server);
  RpcEpResolveBinding(server, &kToy);
  return static_cast<uint32_t>(RpcMgmtStopServerListening(server));
}

std::string visit(Computer& from, const std::string& computer, const std::string& settings = "") {
  Program client = from.start("toyclient " + computer, settings);
  uint32_t code = client.wait();
  return client.output() + " " + std::to_string(code);
}

TEST(RpcServer, KnowsWhoIsOnItsComputer) {
  Computer office, annex;
  std::filesystem::create_directory_symlink(office.root(), annex.root() / "hosts/OFFICE");
  Program server = office.start("toyserver");
  RpcPeer::waitForServer(office, kToy.InterfaceId);
  EXPECT_EQ(visit(annex, "OFFICE"), " 1722") << "from another network";
  // Now the annex has an address in the office's network and reaches the server, but it is not
  // local: the stop is refused with 5, access denied, and the server lives on for the next visits.
  EXPECT_EQ(visit(annex, "office", "interface=" + office.address(2) + "/255.255.255.0"), "elsewhere 5");
  std::ofstream(annex.root() / "computer.conf") << "name=ANNEX\n";
  EXPECT_EQ(visit(annex, "\\\\OFFICE"), "elsewhere 5") << "from 127.0.0.1";
  // The first visit from the server's own computer: its stop is allowed, so the server process
  // ends with 0 and the visit after it finds no server.
  EXPECT_EQ(visit(office, ""), "here 0");
  EXPECT_EQ(server.wait(), 0);
  EXPECT_EQ(visit(office, ""), " 1753") << "the entry has outlived its server";

  Program alone = annex.start("toyserver");
  RpcPeer::waitForServer(annex, kToy.InterfaceId);
  std::string address;
  std::ifstream(std::filesystem::directory_iterator(annex.root() / "run/rpc")->path()) >> address;
  EXPECT_EQ(address, "127.0.0.1") << "without a network of its own it is not on the machine's";
  EXPECT_EQ(visit(annex, "annex"), "here 0");
}

}  // namespace
