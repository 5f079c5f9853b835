#include <gmock/gmock.h>

#include "framework/devices/TransportNames.h"
#include "framework/settings/LocalizedSettings.h"
#include "transports/common/ConnectionStack.h"
#include "transports/common/protocols/ProtocolFixture.h"
#include "transports/usb/connections/Usb1NpaPrintProtocol.h"
#include "transports/usb/connections/Usb1NpaWrapPrintProtocol.h"
#include "transports/usb/connections/Usb1PrintProtocol.h"
#include "transports/usb/connections/Usb1VisitorManager.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Writes at the wire, as the real one does at the adapter.
class WriteVisitor : public Usb1Visitor {
public:
  WriteVisitor() : Usb1Visitor(visitor::kNonBlockingWrite) {}
  std::unique_ptr<Usb1Visitor> clone() const override { return std::make_unique<WriteVisitor>(); }
  void doAtPrintAdapter(Connectable& adapter, Connectable*) override {
    setResult(result);
    if (result == ERROR_SUCCESS) adapter.doWrite(*getData());
  }
  inline static int result = ERROR_SUCCESS;
};

class ExchangeVisitor : public Usb1Visitor {
public:
  ExchangeVisitor() : Usb1Visitor(visitor::kNpaData) {}
  std::unique_ptr<Usb1Visitor> clone() const override { return std::make_unique<ExchangeVisitor>(); }
  void doAtUsb1NpaProtocol(Connectable& component, Connectable*) override {
    static_cast<Usb1NpaPrintProtocol&>(component).doWriteNpa(*getData());
  }
};

class Usb1PrintProtocolsTest : public ProtocolFixture {
protected:
  Usb1PrintProtocolsTest() {
    platform::Computer::own().setClockSpeed(200);
    WriteVisitor::result = ERROR_SUCCESS;
  }
  ~Usb1PrintProtocolsTest() override {
    Usb1VisitorManager::destroyInstance();
    platform::Computer::own().setClockSpeed(1);
  }
  void addVisitors() {
    Usb1VisitorManager::getInstance().addVisitor(write_);
    Usb1VisitorManager::getInstance().addVisitor(exchange_);
  }
  void linkStack() {
    npa_.setSide(1, &print_);
    print_.setSide(0, &npa_);
    link(npa_, print_);
  }
  int exchange(const std::string& request) {
    Data packet = parseHex(request);
    npa_.doWriteNpa(packet);
    return packet.getStatus();
  }

  WriteVisitor write_;
  ExchangeVisitor exchange_;
  Usb1NpaPrintProtocol npa_;
  Usb1PrintProtocol print_{4096};
};

TEST_F(Usb1PrintProtocolsTest, PrintDataGoesOutInBlocks) {
  link(print_);
  for (auto [size, blocks] :
       {std::pair(4096, Lines{"4096 * 07"}), {10000, Lines{"4096 * 07", "4096 * 07", "1808 * 07"}}}) {
    Data data(size, 7);
    print_.doWrite(data);
    EXPECT_EQ(takeSent(), blocks);
    EXPECT_EQ(data.getAttribute(), size);
    EXPECT_EQ(data.size(), 0u);
  }
}

TEST_F(Usb1PrintProtocolsTest, AFailedBlockEndsTheWrite) {
  link(print_);
  struct {
    int status, written, expected;
  } constexpr kCases[] = {{997, 100, 997}, {0, 0, 29}};
  for (auto [status, written, expected] : kCases) {
    int block = 0;
    wire_.onWrite = [&](Data& data) {
      if (++block == 1) return;
      data.setStatus(status);
      data.setAttribute(written);
    };
    Data data(10000, 7);
    print_.doWrite(data);
    EXPECT_EQ(block, 2);
    EXPECT_EQ(data.getStatus(), expected);
    EXPECT_EQ(data.getAttribute(), 4096 + written);
    EXPECT_EQ(data.size(), 10000u - 4096 - written);
  }
}

TEST_F(Usb1PrintProtocolsTest, AFlushEndsALongWriteBeforeItsNextBlock) {
  link(print_);
  print_.setFlushPrintData(true);
  Data small(100, 7), data(10000, 7);
  print_.doWrite(small);
  EXPECT_EQ(small.getAttribute(), 100);
  print_.doWrite(data);
  EXPECT_EQ(data.getStatus(), 0);
  EXPECT_EQ(data.getAttribute(), 0);
  wire_.onWrite = [&](Data&) { print_.setFlushPrintData(true); };
  print_.doWrite(data);
  EXPECT_EQ(data.getAttribute(), 4096);
  EXPECT_THAT(takeSent(), ElementsAre("100 * 07", "4096 * 07"));
}

TEST_F(Usb1PrintProtocolsTest, TheEchoOfTheReadBreakStaysBelow) {
  const std::string echo = "a5 00 0c 50 03 04 52 65 61 64 42 72 65 61 6b", alert = "a5 00 03 50 ff 01";
  link(print_);
  say("01 " + echo + " " + alert);
  EXPECT_THAT(takeReceived(), ElementsAre(alert));
  print_.setReadLoopbackRspTrap(false);
  say(echo + " " + alert);
  EXPECT_THAT(takeReceived(), ElementsAre(echo, alert));
}

TEST_F(Usb1PrintProtocolsTest, CommandsGoOutAsVisitors) {
  linkStack();
  EXPECT_EQ(exchange("a5 00 03 50 01 00"), 1359) << "the transport has no such visitor";
  EXPECT_THAT(takeSent(), IsEmpty());

  addVisitors();
  wire_.onWrite = [&](Data&) { say("a5 00 05 40 ff 80 00 00 a5 00 04 40 01 00 2a"); };
  EXPECT_EQ(exchange("a5 00 03 50 01 00"), 0);
  EXPECT_THAT(takeSent(), ElementsAre("a5 00 03 50 01 00"));
  EXPECT_THAT(takeReceived(), ElementsAre("a5 00 04 40 01 00 2a"));

  wire_.onWrite = [](Data&) {};
  EXPECT_EQ(exchange("a5 00 03 50 01 00"), 1460);
  EXPECT_EQ(exchange("a5 00 03 40 01 00"), 0);
  WriteVisitor::result = 1460;
  EXPECT_EQ(exchange("a5 00 03 40 01 00"), 1460) << "the adapter was busy all the time";
}

TEST_F(Usb1PrintProtocolsTest, WrappedDataIsExchangedPacketByPacket) {
  addVisitors();
  linkStack();
  auto write = [&] {
    Usb1NpaWrapPrintProtocol wrap(4096, true);
    wrap.setSide(1, &npa_);
    npa_.setSide(0, &wrap);
    wrap.setSide(0, &device_);
    Data data(5000, 7);
    wrap.doWrite(data);
    EXPECT_EQ(data.size(), 5000u - data.getAttribute());
    return std::pair(data.getStatus(), data.getAttribute());
  };
  int packets = 0;
  wire_.onWrite = [&](Data&) { say(++packets == 2 ? "a5 00 02 80 00" : "a5 00 02 00 00"); };
  EXPECT_EQ(write(), std::pair(0, 5000));
  EXPECT_THAT(takeSent(),
              ElementsAre("a5 0f fd 10 00 4091 * 07", "a5 03 8f 10 00 909 * 07", "a5 03 8f 10 00 909 * 07"));

  packets = 0;
  wire_.onWrite = [&](Data&) {
    if (++packets == 1) say("a5 00 02 00 00");
  };
  EXPECT_EQ(write(), std::pair(1460, 4091));
  EXPECT_EQ(takeSent().size(), 2u);

  LocalizedSettings().setLong("Usb1\\Settings\\", "Usb1NpaWrapping", 0, kProductKey);
  EXPECT_EQ(write(), std::pair(0, 5000));
  EXPECT_THAT(takeSent(), ElementsAre("4096 * 07", "904 * 07"));
}

}  // namespace
}  // namespace kiv
