#include "transports/zez1/connections/Zez1Frame.h"

#include "transports/common/protocols/ProtocolFixture.h"

namespace kiv {
namespace {

const std::string kHead = "5a 45 5a 31 00 00 00 00 00 00 00 00 00 40 ",
                  kOwner = "02 00 00 1a 2b 3c c0 a8 01 32 00 00 c0 a8 01 0a c3 50 00 00 ",
                  kName = "44 45 4d 4f 00 58 58 58 58 58 58 58 58 58 58 58 ";

TEST(Zez1Frame, MakesWhatDevicesUnderstand) {
  EXPECT_EQ(showHex(makeZez1Frame(kZez1Open)), "5a 45 5a 31 00 03 00 00 00 00 00 00 00 00");
  EXPECT_EQ(showHex(makeZez1Frame(kZez1Data, 255, Data(1400, 7))),
            "5a 45 5a 31 00 20 ff 00 00 00 00 00 05 78 1400 * 07");
  const std::string configuration =
      "5a 45 5a 31 00 0f 00 00 00 00 00 00 00 1a 02 00 00 1a 2b 3c c0 00 02 01 ";
  const Data mac = parseHex("02 00 00 1a 2b 3c");
  EXPECT_EQ(showHex(makeZez1Configuration(mac, 0xC0000201, "NEW")),
            configuration + "4e 45 57 00 00 00 00 00 00 00 00 00 00 00 00 00");
  EXPECT_EQ(showHex(makeZez1Configuration(mac, 0xC0000201, "0123456789abcdefgh")),
            configuration + "30 31 32 33 34 35 36 37 38 39 61 62 63 64 65 00");
}

TEST(Zez1Frame, ReadsWhoAPrinterIs) {
  const auto status = readZez1Status(parseHex(kHead + kOwner + kName + "ee ee ee ee ee 11 22"));
  ASSERT_TRUE(status);
  EXPECT_EQ(showHex(status->macAddress), "02 00 00 1a 2b 3c");
  EXPECT_EQ(status->address, 0xC0A80132);
  EXPECT_EQ(status->ownerAddress, 0xC0A8010A);
  EXPECT_EQ(status->ownerPort, 50000);
  EXPECT_EQ(status->nickname, "DEMO");
  EXPECT_EQ(showHex(status->cachePacket), "a5 00 07 50 e0 81 00 ff 11 22");
}

TEST(Zez1Frame, BearsWhateverComes) {
  const std::string noNul = "41 41 41 41 41 41 41 41 41 41 41 41 41 41 41 41 ";
  EXPECT_EQ(readZez1Status(parseHex(kHead + kOwner + noNul + "41"))->nickname, std::string(16, 'A'));
  EXPECT_EQ(readZez1Status(parseHex(kHead + kOwner + kName + "ee ee ee ee ee"))->cachePacket.size(), 0u);
  for (size_t size : {0, 1, 5, 6, 13, 14, 49}) {
    EXPECT_FALSE(readZez1Frame(Data(size, 0))) << size;
    EXPECT_FALSE(readZez1Status(Data(size, 0))) << size;
  }
  const auto taken = readZez1Frame(parseHex("00 00 00 00 00 31 07 02 00 00 00 00 00 00"));
  ASSERT_TRUE(taken);
  EXPECT_EQ(taken->number, 7);
  EXPECT_EQ(taken->detail, 2);
  EXPECT_FALSE(readZez1Frame(parseHex("00 00 00 00 00 31 07 02 00 00 00 00 00")));
}

}  // namespace
}  // namespace kiv
