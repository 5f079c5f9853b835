#include "transports/vud3/connections/Vud3Protocol.h"

#include "transports/common/protocols/ProtocolFixture.h"
#include "transports/vud3/connections/Vud3Message.h"

namespace kiv {
namespace {

const std::string kMagic = "56 55 44 33 ", kAlive = kMagic + "00 00 00 00 00 ",
                  kYes = kMagic + "00 00 00 01 00 00 00 01 00 00 00 00 00 00 00 03 00 00 00 00 ",
                  kReply = kMagic + "00 00 00 00 02 a5 2a ";

class Vud3ProtocolTest : public ProtocolFixture {
protected:
  void connect(Vud3Protocol& protocol, const std::string& answer = kAlive) {
    link(protocol);
    wire_.onWrite = [=, this](Data&) { say(answer); };
    EXPECT_EQ(protocol.open(), 0);
    wire_.onWrite = [](Data&) {};
    takeSent();
  }
  /// In two parts.
  void sayTorn(const std::string& bytes, size_t at) {
    say(bytes.substr(0, 3 * at));
    say(bytes.substr(3 * at));
  }

  Vud3Protocol printer_{"<ChannelId>1</ChannelId>", Vud3Protocol::kStream};
  Vud3Protocol datagrams_{"", Vud3Protocol::kDatagrams};
};

TEST_F(Vud3ProtocolTest, OpensTheChannelOfItsDevice) {
  link(printer_);
  wire_.onWrite = [this](Data&) { sayTorn(kYes, 20); };
  EXPECT_EQ(printer_.open(), 0);
  EXPECT_EQ(takeSent(), Lines{"56 55 44 33 00 00 00 00 01"});
  Data document("abc");
  printer_.doWrite(document);
  EXPECT_EQ(document.getAttribute(), 3);
  EXPECT_EQ(document.size(), 0u);
  EXPECT_EQ(printer_.release(), 0);
  Data late("abc");
  printer_.doWrite(late);
  EXPECT_EQ(late.getStatus(), 10057);
  EXPECT_EQ(late.getAttribute(), 0);
}

TEST_F(Vud3ProtocolTest, IsNotOpenWithoutTheDevicesConsent) {
  platform::Computer::own().setClockSpeed(100);
  link(printer_);
  EXPECT_EQ(printer_.open(), 170);
  wire_.onWrite = [](Data& request) { request.setStatus(10054); };
  EXPECT_EQ(printer_.open(), 31);
  platform::Computer::own().setClockSpeed(1);
  // Whoever closes does not wait for the device.
  wire_.onWrite = [this](Data&) { printer_.stopWaiting(); };
  EXPECT_EQ(printer_.open(), 170);
}

TEST_F(Vud3ProtocolTest, FindsTheFramesWhereverTheyAreTorn) {
  connect(printer_);
  const std::string all = kReply + kAlive + "00 56 55 " + kYes + kReply;
  const size_t size = (all.size() + 1) / 3;
  for (size_t at = 1; at < size; ++at) {
    sayTorn(all, at);
    EXPECT_EQ(takeReceived(), (Lines{"a5 2a", "a5 2a"})) << at;
  }
  // Nobody sends 4 GB, and the half frame of a lost connection never ends.
  say(kMagic + "00 ff ff ff ff " + kReply);
  EXPECT_EQ(takeReceived(), Lines{"a5 2a"});
  say(kMagic + "00 00 00 00 09 01");
  printer_.onConnectionLost();
  say(kReply);
  EXPECT_EQ(takeReceived(), Lines{"a5 2a"});
  // It looks like a message for a while.
  std::string data;
  for (int i = 0; i < 256; ++i) data += "07 ";
  sayTorn(kMagic + "00 00 00 01 00 " + data, 12);
  EXPECT_EQ(takeReceived(), Lines{"256 * 07"});
}

TEST_F(Vud3ProtocolTest, TakesEachDatagramByItself) {
  link(datagrams_);
  say(kMagic + "00 00 00 00 09 01");
  say(kReply + kMagic + "00 00 00 00 09 01");
  say(kReply);
  EXPECT_EQ(takeReceived(), (Lines{"a5 2a", "a5 2a"}));
}

TEST_F(Vud3ProtocolTest, BringsUpTheCacheAsPrintersOnUsbSendIt) {
  link(datagrams_);
  const std::string head = kMagic + "00 00 00 01 00 00 00 01 00 00 00 00 80 00 00 01 ";
  wire_.onWrite = [=, this](Data&) {
    say(head + "00 00 00 00 00 00");
    say(head + "01 02 03 04 05 06 07 08 09 0a 0b 0c 0d 0e 0f 10 11 12 13 14 00 00 00 00 00 11 22");
  };
  EXPECT_EQ(datagrams_.getCache(), 0);
  EXPECT_EQ(takeSent(), Lines{"56 55 44 33 ff ff ff ff 00 00 00 01 00 00 00 00 00 00 00 01 00 00 00 00"});
  EXPECT_EQ(takeReceived(), Lines{"a5 00 07 50 e0 81 00 ff 11 22"});
  platform::Computer::own().setClockSpeed(100);
  wire_.onWrite = [=, this](Data&) { say(head + "00 00 00 00 00 00"); };
  EXPECT_EQ(datagrams_.getCache(), 1460);
  platform::Computer::own().setClockSpeed(1);
}

TEST_F(Vud3ProtocolTest, RegistersThisComputer) {
  link(datagrams_);
  const Vud3HostRegistration host{"PC1", "12", 1252, parseHex("02 00 00 00 00 01")};
  const std::string head = kMagic + "00 00 00 01 00 00 00 02 00 00 00 00 80 00 00 04 00 00 00 04 ";
  for (auto [status, code] : {std::pair("00", 0), {"01", 52}, {"02", 122}, {"03", 1796}, {"07", 31}}) {
    wire_.onWrite = [=, this](Data&) { say(head + "00 00 00 " + status); };
    EXPECT_EQ(datagrams_.registerScanHost(host), code);
  }
  EXPECT_EQ(
      takeSent().back(),
      "56 55 44 33 00 00 00 01 00 00 00 02 00 00 00 00 00 00 00 04 00 00 00 15 00 00 00 01 31 32 00 00 02 00 "
      "00 00 00 01 04 e4 00 03 50 43 31");
  platform::Computer::own().setClockSpeed(100);
  wire_.onWrite = [=, this](Data&) {
    say(head);  // cut off
    datagrams_.setAnswering(false);
    say(head + "00 00 00 02");  // from somebody else
    datagrams_.setAnswering(true);
  };
  EXPECT_EQ(datagrams_.registerScanHost(host), 1460);
  EXPECT_EQ(datagrams_.unregisterScanHost(host), 0);
  platform::Computer::own().setClockSpeed(1);
}

TEST_F(Vud3ProtocolTest, ConfirmsReports) {
  link(datagrams_);
  say(kMagic + "00 00 00 01 00 00 00 02 00 00 00 2a 00 00 00 05 00 00 00 08 01 02 00 00 00 00 00 00");
  EXPECT_EQ(takeSent(), Lines{"56 55 44 33 00 00 00 01 00 00 00 02 00 00 00 2a 80 00 00 05 00 00 00 00"});
  EXPECT_EQ(takeReceived(), Lines{"01 02 00 00 00 00 00 00"});
}

TEST_F(Vud3ProtocolTest, NoticesASilentDevice) {
  struct Client : ProtocolFixture::Device {
    using Device::doAccept;
    void doAccept(Visitor& visitor) override {
      name = visitor.getName();
      lost.set();
    }
    std::string name;
    Event lost;
  } client;
  connect(printer_);
  printer_.setSide(0, &client);
  platform::Computer::own().setClockSpeed(100);
  EXPECT_TRUE(client.lost.wait(60'000));
  EXPECT_EQ(client.name, "ConnectionLost");
  EXPECT_EQ(printer_.release(), 0);
  platform::Computer::own().setClockSpeed(1);
}

}  // namespace
}  // namespace kiv
