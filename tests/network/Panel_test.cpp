// The buttons of a device on the network, which come in datagrams.

#include "platform/computer/Growth.h"
#include "tests/network/NetStory.h"

namespace kiv {
namespace {

class NetPanelStory : public NetStory {
protected:
  NetPanelStory() {
    set("Vud3\\Settings", "HidUdpPort", DWORD{5001});
    // A fixed id makes the registration the same on every machine; it stands there as 02 00 00 00
    // 00 01.
    const BYTE id[] = {2, 0, 0, 0, 0, 1};
    RegistryKey(kRoot + "Shared\\Settings", true).setValue("UniqueId", Data(id, sizeof id));
  }
  // Takes two hex digits, which come back as the second byte of the report. The comparison is with
  // the whole list, so a report made of nonsense sent before would fail it too.
  void press(const std::string& button) {
    device_.order("button " + button);
    EXPECT_EQ(take(1), Lines{"report of 18433: 01 " + button + " 00 00 00 00 00 00 "});
  }
  // The port has to be the HidUdpPort set above. With it, transfers() finds just the datagrams
  // that go to or come from the panel's socket.
  std::string own() { return ownAddress() + ":5001"; }
};
ON_BOTH_NETWORKS(NetPanelStory);

TEST_P(NetPanelStory, TellsTheButtonsOfARegisteredHost) {
  // Behind the length 00 00 00 15 stand 21 bytes. Among them are the pin 0000 as 30 30 30 30, the
  // six bytes of UniqueId, code page 1252 as 04 E4, and the name's length 00 03 before PC1 as 50
  // 43 31.
  const std::string registration =
      "56 55 44 33 00 00 00 01 00 00 00 02 00 00 00 00 00 00 00 04 00 00 00 15 00 00 00 01 30 30 30 30 02 00 "
      "00 "
      "00 00 01 04 E4 00 03 50 43 31";
  Library system;
  find(system);
  EXPECT_EQ(system.call<api::KivOpenHid>(7, kDevice), 0);
  EXPECT_EQ(sent(own()), registration);
  // The panel lives on datagrams alone, so nothing has come over a connection.
  EXPECT_EQ(sent("connection 1"), "");
  EXPECT_EQ(system.call<api::KivRegisterForReportsHid>(7, kDevice, onReport), 0);
  press("02");
  // The report reaches the client without regard to the confirmation, so the device must have that
  // before its bytes are compared.
  device_.waitForOutput("PC1 knows of the button");
  // Ends one byte early, because the last byte of the number differs: 00 for the registration, 2A
  // for the button. An answer repeats the number and has 80 where the request has 00.
  const std::string head = "56 55 44 33 00 00 00 01 00 00 00 02 00 00 00 ";
  EXPECT_EQ(transfers(own(), '>'), (Lines{head + "00 80 00 00 04 00 00 00 04 00 00 00 00",
                                          head + "2A 00 00 00 05 00 00 00 08 01 02 00 00 00 00 00 00"}));
  EXPECT_EQ(transfers(own()).back(), head + "2A 80 00 00 05 00 00 00 00");

  // The device complains of any byte that the stranger gets.
  auto disturb = [&] {
    for (const char* bytes : {"'VUD3' 00 FF*4", "56*5000"})
      device_.order("datagram " + computer().address(66) + ":9100 " + own() + " " + bytes);
  };
  disturb();
  press("03");

  // The answer to the next registration is held back, so that a button can come while the host
  // still waits for it.
  device_.order("delay 3000");
  const std::string name = "PC2";
  EXPECT_EQ(
      system.call<api::KivSetHostInfo>(7, "<Name>PcName</Name><Type>String</Type><Access>Writeable</Access>",
                                       name.c_str(), LONG(name.size())),
      0);
  device_.waitForOutput("registration of PC2");
  disturb();
  press("04");
  // Registration answer and buttons 02, 03 and 04 make four. A fifth would be the late answer,
  // sent before the button was reported.
  EXPECT_EQ(transfers(own(), '>').size(), 4u) << "the button has not waited for the answer";
  // Only the last digit changes, 31 to 32, since PC2 is as long as PC1 and the lengths stay.
  EXPECT_THAT(transfers(own()), testing::Contains(registration.substr(0, registration.size() - 1) + "2"));
  EXPECT_EQ(system.call<api::KivCloseHid>(7, kDevice), 0);
}

// The system comes and goes with its clients.
TEST_P(NetPanelStory, LeavesNothingBehind) {
  {
    Library system;
    find(system);
  }
  const std::string found = record("PrinterStore", kDevice);
  auto step = [&] {
    {
      // The inner block ends the library before its module is looked for.
      Library system;
      computer().setClockSpeed(20);
      find(system);
      computer().setClockSpeed(4);
      EXPECT_EQ(record("PrinterStore", kDevice), found);
      EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
      EXPECT_EQ(system.call<api::KivOpenHid>(7, kDevice), 0);
      EXPECT_EQ(system.call<api::KivCloseHid>(7, kDevice), 0);
      EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
    }
    EXPECT_EQ(GetModuleHandleA("VR__vud3.dll"), nullptr);
  };
  // One round goes before the measuring, so what is set up once and kept does not count as growth.
  step();
  const platform::Usage before = platform::measureUsage();
  const int rounds = getenv("TEST_LONG") ? 100 : 20;
  for (int round = 0; round < rounds; ++round) step();
  // The last thread may still be on its way out.
  for (int i = 0; i < 100 && platform::measureUsage().threads > before.threads; ++i) Sleep(400);
  const platform::Usage after = platform::measureUsage();
  EXPECT_LE(after.threads, before.threads);
  EXPECT_LE(after.files, before.files);
  EXPECT_LE(after.namedObjects, before.namedObjects);
  // A sanitizer keeps what was freed, and the heap may take one now and then.
  EXPECT_TRUE(after.heap == 0 || after.mappings < before.mappings + 10) << after.mappings - before.mappings;
}

}  // namespace
}  // namespace kiv
