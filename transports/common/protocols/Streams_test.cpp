/*
 * Tests the parsers that work on bytes alone, without a protocol around them, and the lists of
 * numbers kept in the settings. Most tests are tables: a row gives the input as hex text and the
 * expected result, and a failed check in some of them names its row.
 */
#include <gmock/gmock.h>

#include "framework/settings/LocalizedSettings.h"
#include "transports/common/SettingsValueList.h"
#include "transports/common/protocols/PacketQueue.h"
#include "transports/common/protocols/ProtocolFixture.h"
#include "transports/common/protocols/StreamHeader.h"

namespace kiv {
namespace {

// A stream has to end exactly where a packet ends. One byte too many, a length that reaches beyond
// the end, lengths of 1 or 0, another first byte than a5, and no bytes at all each make it none.
TEST(NpaPacket, KnowsAStreamOfWholePackets) {
  for (auto [text, isStream] : {std::pair("a5 00 03 50 01 00", true),
                                {"a5 00 03 50 01 00 a5 00 02 00 00", true},
                                {"a5 00 03 50 01 00 a5", false},
                                {"a5 00 08 50 01 00", false},
                                {"a5 00 01 50 a5 00 02 00 00", false},
                                {"a5 00 00 a5 00 02 00 00", false},
                                {"a4 00 03 50 01 00", false},
                                {"", false}})
    EXPECT_EQ(isNpaStream(parseHex(text)), isStream) << text;
}

TEST(NpaPacket, TakesAFurtherPart) {
  NpaPacket packet(parseHex("a5 00 05 20 f0 01 02 03"));
  // The second part loses its header, flags and f0, so the length becomes 5 + 4 - 2 = 7. The flag
  // 20 goes, since the last part does not have it.
  EXPECT_TRUE(packet.append(NpaPacket(parseHex("a5 00 04 00 f0 04 05"))));
  EXPECT_EQ(showHex(packet), "a5 00 07 00 f0 01 02 03 04 05");
  EXPECT_FALSE(packet.isContinued());
}

TEST(PacketQueue, FindsPacketsInWhatAPrinterSends) {
  struct Case {
    std::vector<std::string> reads;
    std::vector<std::string> packets;
  };
  // The rows cover two packets in one read, a packet split over two, and foreign bytes before one.
  // In the fourth the length 256 would make 259 bytes, one more than allowed, so the search goes
  // on behind it. In the last, lengths of 1 and 0 make no packet.
  for (const Case& each :
       std::vector<Case>{{{"a5 00 03 50 01 00 a5 00 02 00 00"}, {"a5 00 03 50 01 00", "a5 00 02 00 00"}},
                         {{"01 02 a5 00 05 50", "ff e1 01 00"}, {"a5 00 05 50 ff e1 01 00"}},
                         {{"01 02 03", "04 a5 00", "02 00 00"}, {"a5 00 02 00 00"}},
                         {{"a5 01 00 00 00 a5 00 02 00 00"}, {"a5 00 02 00 00"}},
                         {{"a5 00 01 50 a5 00 00 a5 00 02 00 00"}, {"a5 00 02 00 00"}}}) {
    PacketQueue queue;
    std::vector<std::string> packets;
    for (const std::string& read : each.reads)
      for (queue.addBytes(parseHex(read)); queue.hasPacket();) packets.push_back(showHex(queue.pop()));
    EXPECT_EQ(packets, each.packets);
    // Taking from an empty queue is allowed and gives an empty packet.
    EXPECT_EQ(queue.pop().size(), 0u);
  }
}

TEST(StreamHeader, TellsWhatABlockIs) {
  for (auto [text, available, isValid, expected] : {std::tuple("aa 00 00 00 00 00 00 10", 8u, true, 16u),
                                                    {"aa 00 00 00 00 00 00 10", 7u, false, 16u},
                                                    {"cc 09 00 00 00 01 7f ff", 8u, true, 98303u},
                                                    {"cc 00 00 00 00 01 80 00", 8u, false, 98304u},
                                                    {"cc 00 00 01 00 00 00 01", 8u, false, 1u},
                                                    {"ab 00 00 00 00 00 00 01", 8u, false, 1u}}) {
    // No row expects 7, so the check below shows that parse sets the length even when it answers
    // false.
    DWORD length = 7;
    EXPECT_EQ(StreamHeader::parse(parseHex(text), available, length), isValid) << text;
    EXPECT_EQ(length, expected) << text;
  }
  EXPECT_EQ(showHex(StreamHeader::wrapScanData(parseHex("01 02 03"))), "cc 00 00 00 00 00 00 03 01 02 03");
}

class SettingsValueListTest : public ProductFixture {
protected:
  // Builds and loads a new list for each question, so no row sees what another has read.
  static bool accepts(bool allows, const SettingsValueList::Source& source, int number) {
    SettingsValueList list(allows, source);
    list.load();
    return list.accepts(number);
  }
};

TEST_F(SettingsValueListTest, TakesNumbersFromTagTexts) {
  // The last tag is not closed, so 3 is not in the list.
  constexpr char kText[] = "<At>129</At> and <At>2</At><At>3";
  LocalizedSettings().setString("Numbers\\", "list", kText, kProductKey);
  // Stores the same text as the name of a value, so that both sources below must yield the same
  // numbers.
  LocalizedSettings().setString("Names\\", kText, "", kProductKey);
  for (const SettingsValueList::Source& source :
       {SettingsValueList::Source{"Numbers\\", "list", "At"}, {"Names\\", "", "At"}})
    for (auto [number, isListed] : {std::pair(129, true), {2, true}, {3, false}}) {
      EXPECT_EQ(accepts(true, source, number), isListed) << number;
      // With `allows` false the same list tells what is refused, so each answer turns round.
      EXPECT_EQ(accepts(false, source, number), !isListed) << number;
    }
  // Where no list is stored, 5 is accepted although nothing names it.
  EXPECT_TRUE(accepts(true, {"Numbers\\", "missing", "At"}, 5));
  EXPECT_TRUE(accepts(false, {"", "list", "At"}, 129));
}

}  // namespace
}  // namespace kiv
