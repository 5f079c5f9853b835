#include <gtest/gtest.h>

#include <initializer_list>

#include "framework/base/StringBuilder.h"
#include "protocols/npa/NpaCommands.h"
#include "protocols/npa/RegisterForAlertsCommand.h"
#include "protocols/objectstore/ObjectStoreData.h"

namespace kiv {
namespace {

Data bytes(std::initializer_list<unsigned char> values) {
  return Data(values.begin(), values.size());
}

std::string hex(const Data& data) {
  return toHexString(data.data(), static_cast<int>(data.size()), true);
}

TEST(NpaCommand, TellsWhatAPacketIs) {
  struct Case {
    Data packet;
    const char* is;  // c continued, r rejected, l length valid, a alert, w whole message
  };
  const Case kCases[] = {
      {bytes({}), ""},
      {bytes({0xA5}), ""},
      {bytes({0xA5, 0, 3, 0x50, 1, 0}), "lw"},
      {bytes({0xA5, 0, 3, 0x50, 1, 0, 0}), ""},
      {bytes({0x5A, 0, 3, 0xF0, 1, 0}), ""},
      {bytes({0xA5, 0, 0}), "l"},
      {bytes({0xA5, 0, 1, 0xA0}), "l"},
      {bytes({0xA5, 0, 2, 0x70, 1}), "cl"},
      {bytes({0xA5, 0, 2, 0xD0, 1}), "rlw"},
      {bytes({0xA5, 0, 5, 0x50, 0xEF, 0, 0, 0}), "lw"},
      {bytes({0xA5, 0, 5, 0x50, 0xF0, 0, 0, 0}), "law"},
      {bytes({0xA5, 0, 5, 0x50, 0xFF, 0, 0, 0}), "law"},
      {bytes({0xA5, 0, 4, 0x50, 0xFF, 0, 0}), "lw"},
  };
  for (const Case& c : kCases) {
    NpaCommand packet(c.packet);
    std::string is;
    if (packet.isContinued()) is += 'c';
    if (packet.isRejected()) is += 'r';
    if (packet.isLengthValid()) is += 'l';
    if (packet.isAlert()) is += 'a';
    if (packet.isComplete()) is += 'w';
    EXPECT_EQ(is, c.is) << hex(c.packet);
  }
}

TEST(NpaCommand, KnowsItsReply) {
  struct Case {
    Data command;
    Data reply;
    bool answers;
  };
  const Data start = StartJobCommand().data(), cache = GetCacheCommand().data();
  const Case kCases[] = {
      {start, bytes({0xA5, 0, 2, 0x50, 5}), true},
      {start, bytes({0xA5, 0, 1, 0x50}), false},
      {start, bytes({0xA4, 0, 2, 0x50, 5}), false},
      {start, bytes({0xA5, 0, 2, 0x50, 6}), false},
      {start, bytes({0xA5, 0, 3, 0x50, 5, 1}), false},
      {start, bytes({0xA5, 0, 5, 0x50, 5, 0, 9, 9}), true},
      {cache, bytes({0xA5, 0, 4, 0x50, 0xE0, 0x81, 1}), false},
      {cache, bytes({0xA5, 0, 5, 0x50, 0xE0, 0x81, 0, 0xF0}), true},
      {cache, bytes({0xA5, 0, 5, 0x50, 0xE0, 0x81, 0, 0xFE}), false},
      {bytes({0xA5, 0, 5, 0x50, 0xE0, 0x82, 0, 1}), bytes({0xA5, 0, 5, 0x50, 0xE0, 0x82, 0, 2}), true},
      // A client's own request may be shorter than its reply.
      {bytes({0xA5, 0, 2, 0x50, 5}), bytes({0xA5, 0, 6, 0x50, 5, 0, 0, 0, 7}), true},
      {bytes({0xA5, 0, 1, 0x50}), bytes({0xA5, 0, 1, 0x50, 0}), false},
      {bytes({0, 0, 2, 0x50, 5}), bytes({0xA5, 0, 2, 0x50, 5}), false},
  };
  for (const Case& c : kCases)
    EXPECT_EQ(NpaCommand(c.command).isResponse(c.reply), c.answers)
        << hex(c.command) << "<- " << hex(c.reply);

  EXPECT_FALSE(GetCacheCommand().isResponse(bytes({0xA5, 0, 6, 0x50, 0xE0, 0x81, 0, 0xF0, 0})));
  EXPECT_TRUE(GetCacheCommand().isResponse(bytes({0xA5, 0, 7, 0x50, 0xE0, 0x81, 0, 0xF0, 0, 0})));
}

TEST(NpaCommand, CarriesValuesAtTheirPlaces) {
  EndJobCommand end;
  end.setPrinterJobId(0x10203);
  EXPECT_EQ(hex(end.data()), "a5 00 06 50 05 01 00 02 03 ");

  SetLastDateCommand date;
  date.setDate(0x2211);
  date.setHostId(reinterpret_cast<const unsigned char*>("ABCDEF"));
  EXPECT_EQ(hex(date.data()), "a5 00 0d 50 e0 84 00 01 22 11 41 42 43 44 45 46 ");

  Data mode = StartNpaModeCommand().data();
  EXPECT_EQ(mode.size(), 19u);
  EXPECT_TRUE(mode.beginsWith(bytes({0xA5, 0, 0x10, 0x80})));
}

TEST(NamePrintJobCommand, DescribesAJob) {
  NamePrintJobCommand empty;
  empty.setJobInfo({.printerJobId = 0x0102});
  EXPECT_EQ(empty.size(), 30u);
  EXPECT_TRUE(empty.data().beginsWith(bytes({0xA5, 0, 0x1B, 0x50, 0xE0, 2, 1, 2, 0x15})));
  EXPECT_EQ(dataToString(empty.data()).substr(9), std::string("HT:;UR:;JN:;QU:;AN:;\0", 21));

  NamePrintJobCommand full;
  full.setJobInfo(
      {.host = "PC1", .job = "a;b", .user = "Ann", .queue = "Q", .account = "7", .extra = "SC:TCP 9400;"});
  EXPECT_EQ(dataToString(full.data()).substr(9),
            std::string("HT:PC1;UR:Ann;SC:TCP 9400;JN:a;b;QU:Q;AN:7;\0", 44));

  for (size_t length : {300, 100000}) {
    NamePrintJobCommand longName;
    longName.setJobInfo({.job = std::string(length, 'x')});
    EXPECT_TRUE(longName.isLengthValid()) << length;
    EXPECT_EQ(dataToString(longName.data()).back(), '\0');
  }
}

TEST(NpaCommands, ReadOnlyWhatTheReplyHolds) {
  int id = 1;
  StartJobCommand start;
  EXPECT_FALSE(start.getPrinterJobId(bytes({0xA5, 0, 2, 0x50, 6}), id));
  EXPECT_FALSE(start.getPrinterJobId(bytes({0xA5, 0, 5, 0x50, 5, 0, 0, 9}), id));
  EXPECT_EQ(id, 1);
  EXPECT_TRUE(start.getPrinterJobId(bytes({0xA5, 0, 6, 0x50, 5, 0, 0, 1, 2}), id));
  EXPECT_EQ(id, 0x102);
  EXPECT_FALSE(start.getPrinterJobId(bytes({0xA5, 0, 2, 0xD0, 5}), id));
  EXPECT_EQ(id, 0);

  DcSummaryCommand summary;
  Data reply = summary.data();
  reply.append(Data(25, 7));
  int size = 1;
  unsigned char versions[3] = {};
  EXPECT_TRUE(summary.getMaxPacketSize(reply, size));
  EXPECT_EQ(size, 0x707);
  EXPECT_TRUE(summary.getNpaVersions(reply, versions));
  EXPECT_EQ(versions[2], 7);

  Data shorter(reply.data(), 30), shortest(reply.data(), 8);
  EXPECT_FALSE(summary.getMaxPacketSize(shorter, size = 1));
  EXPECT_EQ(size, 1);
  EXPECT_FALSE(summary.getNpaVersions(shortest, versions));
}

TEST(NpaCommands, FindTheSerialNumberBehindTwoOtherTexts) {
  DcSummaryCommand summary;
  Data reply = summary.data();
  reply.append(Data(33, 0));
  for (const char* text : {"\003abc", "\004abcd", "\006ABC123"}) reply.append(Data(std::string(text)));
  std::string serialNumber = "old";
  EXPECT_FALSE(summary.getSerialNumber(Data(reply.data(), 49), serialNumber));
  EXPECT_FALSE(summary.getSerialNumber(Data(reply.data(), 5), serialNumber));
  EXPECT_FALSE(summary.getSerialNumber(Data(std::string("\xA5\0\3\x50\2\0", 6)), serialNumber));
  EXPECT_EQ(serialNumber, "old");
  EXPECT_TRUE(summary.getSerialNumber(reply, serialNumber));
  EXPECT_EQ(serialNumber, "ABC123");
  reply.append(Data(std::string("\0x", 2)));
  EXPECT_TRUE(summary.getSerialNumber(reply, serialNumber));
  EXPECT_EQ(serialNumber, "ABC123");
}

TEST(RegisterForAlertsCommand, EnablesTheAlertsOfAMask) {
  struct Case {
    DWORD mask;
    const char* packets[5];
  };
  constexpr Case kCases[] = {
      {0,
       {"a5 00 06 50 03 03 00 00 00 ", "a5 00 06 50 e0 73 01 01 00 ",
        "a5 00 0f 50 e0 73 07 08 00 00 00 00 00 00 00 00 01 00 ", "a5 00 04 50 e0 03 00 ",
        "a5 00 05 50 e0 e1 03 00 "}},
      {0xFFFFFFFF,
       {"a5 00 06 50 03 03 c0 0f 0f ", "a5 00 06 50 e0 73 01 01 10 ",
        "a5 00 0f 50 e0 73 07 08 00 11 07 00 00 00 00 00 01 00 ", "a5 00 04 50 e0 03 ff ",
        "a5 00 05 50 e0 e1 03 01 "}},
      {0x1 | 0x20 | 0x100 | 0x400 | 0x20000 | 0x400000 | 0x2000000,
       {"a5 00 06 50 03 03 40 08 02 ", "a5 00 06 50 e0 73 01 01 00 ",
        "a5 00 0f 50 e0 73 07 08 00 10 01 00 00 00 00 00 01 00 ", "a5 00 04 50 e0 03 81 ",
        "a5 00 05 50 e0 e1 03 00 "}},
      {0x40000,
       {"a5 00 06 50 03 03 00 00 00 ", "a5 00 06 50 e0 73 01 01 00 ",
        "a5 00 0f 50 e0 73 07 08 00 00 00 00 00 00 00 00 01 00 ", "a5 00 04 50 e0 03 80 ",
        "a5 00 05 50 e0 e1 03 00 "}},
  };
  for (int row = 0; row < 5; ++row) {
    RegisterForAlertsCommand command(kAlertRegistrations[row]);
    for (const Case& c : kCases) {
      command.setMask(c.mask);
      EXPECT_EQ(hex(command.data()), c.packets[row]) << row << " " << std::hex << c.mask;
    }
  }
}

TEST(RegisterForAlertsCommand, IsNeededForItsOwnAlertsOnly) {
  RegisterForDeviceStatusAlertsCommand status;
  RegisterForPanelAlertsCommand panel;
  EXPECT_TRUE(status.bidiRequired(0x1, 0x3));
  EXPECT_FALSE(panel.bidiRequired(0x1, 0x3));
  EXPECT_TRUE(panel.bidiRequired(0x80000, 0x3));
  EXPECT_FALSE(panel.bidiRequired(0x80001, 0x80000));
}

TEST(ObjectStoreData, UnwrapsWhatHasAStreamHeader) {
  struct Case {
    Data data;
    const char* content;
  };
  const Case kCases[] = {
      {bytes({0xAA, 0, 0, 0, 0, 0, 0, 2, 0x41, 0x42, 0x43}), "41 42 "},
      {bytes({0xFF, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF, 0x41}), "41 "},
      {bytes({0xCC, 0, 0, 0, 0, 0, 0, 2}), ""},
      {bytes({0x41, 0, 0, 0, 0, 0, 0, 2, 0x41, 0x42}), "41 00 00 00 00 00 00 02 41 42 "},
      {bytes({0xAA, 0, 0, 0, 0, 0, 0}), "aa 00 00 00 00 00 00 "},
      {bytes({}), ""},
  };
  for (const Case& c : kCases) EXPECT_EQ(hex(unwrapObjectStoreData(c.data)), c.content) << hex(c.data);
}

}  // namespace
}  // namespace kiv
