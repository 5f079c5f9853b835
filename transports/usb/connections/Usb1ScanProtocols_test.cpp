#include <gmock/gmock.h>

#include "framework/settings/LocalizedSettings.h"
#include "transports/common/protocols/ProtocolFixture.h"
#include "transports/usb/connections/Usb1EscDataProtocol.h"
#include "transports/usb/connections/Usb1LocalScanProtocol.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Usb1ScanProtocolsTest : public ProtocolFixture {};

TEST_F(Usb1ScanProtocolsTest, BpdBlocksComeUpAsTheCoreReadsThem) {
  auto hex = [](const std::string& text) { return showHex(Data(text)); };
  Usb1LocalScanProtocol protocol;
  link(protocol);
  for (auto [block, expected] :
       {std::pair<std::string, std::string>("aa 00 00 00 00 00 00 00", hex("<Job.Start>")),
        {"dd 00 00 00 00 00 00 02 01 02 03", hex("<Scan.Data>\1\2")},
        {"cc 00 00 00 00 00 00 02 01 02", "01 02"},
        {"12 00 00 00 00 00 00 02 01 02", "12 00 00 00 00 00 00 02 01 02"}}) {
    say(block);
    EXPECT_THAT(takeReceived(), ElementsAre(expected));
  }
  Data nothing, failure;
  protocol.doAccept(nothing);
  EXPECT_THAT(takeReceived(), IsEmpty());
  failure.setStatus(31);
  protocol.doAccept(failure);
  EXPECT_THAT(takeReceived(), ElementsAre("status 31"));
}

TEST_F(Usb1ScanProtocolsTest, BpdRequestsGoOutInABlock) {
  Usb1LocalScanProtocol protocol;
  link(protocol);
  Data data = parseHex("01 02 03");
  protocol.doWrite(data);
  EXPECT_THAT(takeSent(), ElementsAre("cc 00 00 00 00 00 00 03 01 02 03"));
  EXPECT_EQ(data.getStatus(), 0);
  EXPECT_EQ(data.getAttribute(), 3);
}

const std::string kFirst = "1b 73 64 04 00 00 00 00 aa bb cc dd", kSecond = "1b 73 64 02 00 00 00 00 ee ff",
                  kStatus = "1b 53 53 00 00 00 00 00";

TEST_F(Usb1ScanProtocolsTest, CpdScanDataComesUpBeforeWhatFollowsIt) {
  Usb1EscDataProtocol protocol("");
  link(protocol);
  say("1b 73 64 04 00 00 00 00 aa bb");
  say("cc dd 1b 73 64 02 00");
  EXPECT_THAT(takeReceived(), IsEmpty());
  say("00 00 00 ee ff " + kStatus);
  EXPECT_THAT(takeReceived(), ElementsAre(kFirst + " " + kSecond, kStatus));
}

TEST_F(Usb1ScanProtocolsTest, CpdScanDataComesUpByItselfWhileOpen) {
  Usb1EscDataProtocol protocol("");
  link(protocol);
  protocol.open();
  say(kFirst);
  EXPECT_TRUE(device_.arrived.wait(10000));
  protocol.release();
  EXPECT_THAT(takeReceived(), ElementsAre(kFirst));
  protocol.open();
  say(kSecond);
  protocol.release();
  EXPECT_THAT(takeReceived(), ElementsAre(kSecond)) << "nothing is lost in a close";
}

TEST_F(Usb1ScanProtocolsTest, ALostCpdScannerLeavesNoHalfFrames) {
  Usb1EscDataProtocol protocol("");
  link(protocol);
  say(kFirst + " 1b 73 64 02 00");
  protocol.flushScanData();
  EXPECT_THAT(takeReceived(), ElementsAre(kFirst));
  say(kStatus);
  EXPECT_THAT(takeReceived(), ElementsAre(kStatus));
}

TEST_F(Usb1ScanProtocolsTest, CpdScanDataMayBeThrownAway) {
  // Everybody writes the first of these keys: there he must not throw away what others scan.
  for (const char* key : {"Usb1\\Settings\\", "Runtime\\"}) {
    LocalizedSettings().setLong(key, "EscDataProtocolDiscardScanData", 1, kProductKey);
    Usb1EscDataProtocol protocol("");
    link(protocol);
    say(kFirst + " " + kStatus);
    EXPECT_EQ(takeReceived().size(), *key == 'U' ? 2u : 1u) << key;
  }
}

TEST_F(Usb1ScanProtocolsTest, CpdRequestsGoOutInWritePackets) {
  Usb1EscDataProtocol protocol("<WritePacketSize>64</WritePacketSize>");
  link(protocol);
  int chunk = 0;
  wire_.onWrite = [&](Data& data) {
    if (++chunk != 5) return;
    data.setStatus(31);
    data.setAttribute(0);
  };
  Data whole(150, 7), failing(150, 7);
  protocol.doWrite(whole);
  EXPECT_THAT(takeSent(), ElementsAre("64 * 07", "64 * 07", "22 * 07"));
  EXPECT_EQ(whole.getAttribute(), 150);
  protocol.doWrite(failing);
  EXPECT_EQ(failing.getStatus(), 31);
  EXPECT_EQ(failing.getAttribute(), 64);
  EXPECT_EQ(failing.size(), 86u);
}

}  // namespace
}  // namespace kiv
