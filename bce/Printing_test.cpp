#include "bce/BceFixture.h"

namespace kiv::bce {
namespace {

using namespace std::string_literals;
using testing::ElementsAre;
using testing::IsEmpty;

class Printing : public BceFixture {
protected:
  Printing() { begin(); }
  ~Printing() override { end(); }

  LONG write(DWORD& count, DWORD portType = 0) {
    return call("BceWrite", 0, kPrinter, portType, "Hello", &count, 0);
  }
};
using Bidi = Printing;

TEST_F(Printing, TakesADocument) {
  EXPECT_EQ(call("BceStartDoc", kPrinter, 0, "a letter"), 1) << "not opened";
  EXPECT_EQ(call("BceClose", 0, kPrinter), -8);
  // Callers leave something in the upper half.
  EXPECT_EQ(call("BceOpen", 0, 0x12340000 | kPrinter, 0), 0);
  called();
  DWORD count = 5;
  EXPECT_EQ(call("BceStartDocLM", kPrinter, kUsbPort, "a letter"), 0);
  EXPECT_EQ(write(count), 0);
  EXPECT_EQ(count, 5u);
  EXPECT_EQ(sent_, "Hello");
  EXPECT_EQ(call("BceEndDoc", kPrinter, kAnyPort), 0);
  EXPECT_EQ(call("BceCancelJob", 0, kPrinter), 0);
  EXPECT_EQ(call("BceClose", 0, kPrinter), 0);
  EXPECT_THAT(called(),
              ElementsAre("StartJobPrinter 4711 8193", "WritePrinter 4711 8193", "EndJobPrinter 4711 8193",
                          "CancelJobPrinter 4711 8193", "ClosePrinter 4711 8193", "Uninitialize"));
}

TEST_F(Printing, TellsWhatWentWrong) {
  ASSERT_EQ(call("BceOpen", 0, kPrinter, 0), 0);
  const struct {
    const char* name;
    const char* behind;
    std::map<LONG, LONG> answers;
  } cases[] = {
      {"BceOpen", "OpenPrinter", {{170, -27}, {1168, -10}, {6, -8}, {5, 1}}},
      {"BceEndDoc", "EndJobPrinter", {{170, -27}, {1168, -10}, {6, -8}, {1, 1}}},
      {"BceCancelJob", "CancelJobPrinter", {{170, 1}}},
      {"BceGetCache", "GetCachePrinter", {{6, -8}, {170, 1}}},
      {"BceQueryPrinterStatus", "GetCurrentStatePrinter", {{6, 1}}},
  };
  for (const auto& [name, behind, answers] : cases)
    for (auto [code, answer] : answers) {
      codes_ = {{behind, code}};
      LONG first = name == "BceEndDoc"s ? kPrinter : 0, second = name == "BceEndDoc"s ? 0 : kPrinter;
      EXPECT_EQ(call(name, first, second, 0, 0, 0, 0), answer) << name << " " << code;
    }
  for (auto [code, answer] : {std::pair(1168, -10), {50, -14}, {6, -8}, {170, 1}}) {
    codes_ = {{"WritePrinter", code}};
    DWORD count = 5;
    EXPECT_EQ(write(count), answer) << code;
    EXPECT_EQ(count, 0u);
  }
  codes_ = {};
  EXPECT_EQ(call("BceClose", 0, kPrinter), 0);
}

TEST_F(Printing, RefusesAPortThatTheDeviceCannotBeOn) {
  for (auto [device, portType, fits] : {std::tuple(0x2001, 0x200, false),
                                        {0x2001, 0x400, true},
                                        {0x4001, 0x200, true},
                                        {0x4801, 0x200, true},
                                        {0x4801, 0x800, false},
                                        {0x1001, 0x800, true},
                                        {0x1001, 2, false},
                                        {0x6001, 2, true},
                                        {0x6001, 0x999, false}})
    EXPECT_EQ(call("BceStartDoc", device, portType, nullptr), fits ? 1 : -14) << device << " " << portType;
  DWORD count = 5;
  EXPECT_EQ(write(count, 0x200), -14);
  EXPECT_EQ(count, 0u);
  EXPECT_THAT(called(), IsEmpty());
}

TEST_F(Printing, ReadsTheCacheWithoutItsPacket) {
  BYTE buffer[100];
  for (auto [reply, cache] : {std::pair("\xA5\0\7\x50\xE0\x81\0\xF0the cache"s, "the cache"s),
                              {"the cache"s, "the cache"s},
                              {"\xA5\0\1\x50"s, ""s},
                              {""s, ""s}}) {
    reply_ = reply;
    DWORD length = 0;
    EXPECT_EQ(call("BceGetCache", 0, kPrinter, buffer, sizeof buffer, &length), 0);
    EXPECT_EQ(std::string(reinterpret_cast<char*>(buffer), length), cache);
  }
}

TEST_F(Printing, TellsThePrintersStatus) {
  LONG state;
  part_ = [&](const RecordedCall& call) {
    if (call.name == "KivGetCurrentStatePrinter"s) *static_cast<LONG*>(call.out) = state;
    return succeed(call);
  };
  StatusRecord record;
  DWORD needed = 0;
  for (auto [given, status] : {std::pair(1, 1u), {2, 2u}, {3, 0u}, {7, 0u}}) {
    state = given;
    record.status = 99;
    EXPECT_EQ(call("BceQueryPrinterStatus", 0, kPrinter, 0, &record, 1031, &needed), -18);
    EXPECT_EQ(needed, 1032u);
    EXPECT_EQ(record.status, 99u);
    EXPECT_EQ(call("BceQueryPrinterStatus", 0, kPrinter, 0, &record, 1032, &needed), 0);
    EXPECT_EQ(record.status, status);
  }
}

TEST_F(Bidi, SendsCommandsByNumber) {
  const struct {
    WORD function;
    std::string data, request;
  } cases[] = {{165, "", "\xA5\0\3\x50\xE0\x80"s},
               {13, "", "\xA5\0\3\x50\4\x0C"s},
               {180, "", "\xA5\0\4\x50\xE0\x73\x08"s},
               {163, "\1\x10", "\xA5\0\6\x50\xE0\x73\1\1\x10"s},
               {0, "0123456789",
                "\xA5\0\x0A"
                "0123456789"s},
               {165, std::string(506, 'x'), "\xA5\1\xFD\x50\xE0\x80" + std::string(506, 'x')},
               {165, std::string(507, 'x'), "\xA5\0\3\x50\xE0\x80"s},
               {170, "anything", "anything"}};
  for (const auto& [function, data, request] : cases) {
    EXPECT_EQ(call("BceSendBidi", 0, kPrinter, 0, function, nullptr, nullptr, data.c_str(), data.size()), 0);
    EXPECT_EQ(sent_, request) << function;
  }
  called();
  for (WORD function : {14, 15, 98, 181, 182, 200, 0xFFFF})
    EXPECT_EQ(call("BceSendBidiLM", 0, kPrinter, 0, function, nullptr, nullptr, nullptr, 0), -15) << function;
  EXPECT_THAT(called(), IsEmpty());
}

TEST_F(Bidi, AnswersWhatFollowsTheHeader) {
  for (auto [function, reply, answer] : {std::tuple(165, "\xA5\0\5\x40\xE0\x80\1\2"s, "\x80\1\2"s),
                                         {170, "\xA5\0\5\x40\xE0\x80\1\2"s, "\xA5\0\5\x40\xE0\x80\1\2"s},
                                         {165, "\xA5\0\1"s, ""s},
                                         {165, ""s, ""s}}) {
    reply_ = reply;
    BYTE buffer[64];
    DWORD length = sizeof buffer;
    EXPECT_EQ(call("BceSendBidi", 0, kPrinter, 0, function, buffer, &length, "data", 4), 0);
    EXPECT_EQ(std::string(reinterpret_cast<char*>(buffer), length), answer);
  }
}

TEST_F(Bidi, LeavesNothingOfAFailedExchange) {
  const struct {
    const char* behind;
    LONG code, answer;
    DWORD length;
  } cases[] = {{"OpenPrinter", 170, -8, 0},
               {"ExchangeNpaPrinter", 122, -18, 4},
               {"ExchangeNpaPrinter", 6, -8, 4},
               {"ExchangeNpaPrinter", 1, -27, 4},
               {"ExchangeNpaPrinter", 1460, 1, 4}};
  for (const auto& [behind, code, answer, expected] : cases) {
    codes_ = {{behind, code}};
    char buffer[] = "1234567";
    DWORD length = 4;
    EXPECT_EQ(call("BceSendBidi", 0, kPrinter, 0, 165, buffer, &length, nullptr, 0), answer)
        << behind << code;
    EXPECT_EQ(length, expected);
    EXPECT_EQ(std::string(buffer, 7), expected ? "\0\0\0\0"s
                                                 "567"
                                               : "1234567"s);
  }
  codes_ = {};
  DWORD length = 0x80000000;
  char untouched = 'x';
  EXPECT_EQ(call("BceSendBidi", 0, kPrinter, 0, 165, &untouched, &length, nullptr, 0), 1);
  EXPECT_EQ(untouched, 'x');
}

}  // namespace
}  // namespace kiv::bce
