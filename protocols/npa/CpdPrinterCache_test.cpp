#include "protocols/npa/CpdPrinterCache.h"

#include <gtest/gtest.h>

#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"
#include "protocols/npa/CpdPrinterAlert.h"

namespace kiv {
namespace {

using namespace std::string_literals;

const std::string kStart = "\xA5\0\x21\x40\xE0\x81\0\xF0"s + std::string(7, '\0');
const std::string kRecords = "\0\x11\1\0"s + "\0\x12\2\0\0"s + "\0\x13\4\x12\xAB\x34\x56"s;

std::string hex(const Data& data) {
  return toHexString(data.data(), static_cast<int>(data.size()));
}

TEST(CpdPrinterCache, ChangesRecordsThatAreThere) {
  struct {
    std::string records;
    WORD id;
    std::string value;
    int code;
    const char* after;  // null when nothing changes
  } const kCases[] = {
      {kRecords, 17, "\5", 0, "00110105001202000000130412ab3456"},
      {kRecords, 18, "\1\2", 0, "00110100001202010200130412ab3456"},
      {kRecords, 17, "\1\2", 87, nullptr},
      {kRecords, 20, "\1", 1168, nullptr},
      {"\0\x11\1"s, 17, "\1", 1168, nullptr},  // cut off
      {"\0\x12\xFF\0\0\x11\1\0"s, 17, "\1", 1168, nullptr},
      {"\0"s, 0, "", 1168, nullptr},
      {"\0\x11\0"s, 17, "", 0, nullptr},
  };
  for (auto& each : kCases) {
    Data before(kStart + each.records);
    CpdPrinterCache cache(before);
    EXPECT_EQ(cache.setField(each.id, each.value), each.code) << hex(before);
    EXPECT_EQ(hex(cache.data()), each.after ? hex(kStart) + each.after : hex(before));
  }
}

TEST(CpdPrinterCache, KnowsTheDevice) {
  WORD vid = 0, pid = 0;
  CpdPrinterCache cache(kStart + kRecords);
  EXPECT_EQ(cache.getVid(vid), 0);
  EXPECT_EQ(cache.getPid(pid), 0);
  EXPECT_EQ(vid, 0x12AB);
  EXPECT_EQ(pid, 0x3456);
  EXPECT_EQ(CpdPrinterCache(kStart + "\0\x13\3\1\2\3"s).getPid(pid), 1168);
  EXPECT_EQ(pid, 0x3456);
}

template <class Parsed>
int codeOf(const std::string& bytes) {
  return guard([&] { Parsed{Data(bytes)}; });
}

TEST(CpdPrinterCache, TakesNothingElse) {
  EXPECT_EQ(codeOf<CpdPrinterCache>(kStart), 0);
  EXPECT_EQ(codeOf<CpdPrinterCache>(kStart.substr(0, 8)), 87);
  EXPECT_EQ(codeOf<CpdPrinterCache>("\xA5\0\6\x40\xE0\x81\0\xF1\0"s), 87);
  EXPECT_EQ(codeOf<CpdPrinterCache>(""), 87);
}

TEST(CpdPrinterAlert, TellsTheThreeKindsApart) {
  const std::string status =
      "\xA5\0\x15\x50\xF0\x73\1\1\x10\1\x10\0"s + std::string(6, '\0') + "\5\0\0\0\1\2"s;
  struct {
    std::string bytes;
    const char* kind;  // por, cancel, status
  } const kCases[] = {
      {"\xA5\0\5\x50\xFF\1\0\0"s, "por"},
      {"\xA5\0\5\x50\xFF\1\0\0\0"s, ""},
      {"\xA4\0\5\x50\xFF\1\0\0"s, ""},
      {"\xA5\0\x09\x50\xF0\x73\1\1\x08\1\x08\0"s, "cancel"},
      {"\xA5\0\x09\x50\xF0\x73\1\1\x08\1\x08"s, ""},
      {status, "status"},
      {status + "more", "status"},
      {status.substr(0, 23), ""},
  };
  for (auto& each : kCases) {
    Data alert(each.bytes);
    std::string kind = std::string(CpdPrinterAlert::isPorAlert(alert) ? "por" : "") +
                       (CpdPrinterAlert::isCancelAcknowledged(alert) ? "cancel" : "") +
                       (CpdPrinterAlert::isStatusAlert(alert) ? "status" : "");
    EXPECT_EQ(kind, each.kind) << hex(alert);
    EXPECT_EQ(codeOf<CpdPrinterAlert>(each.bytes), kind.empty() ? 87 : 0);
  }
  CpdPrinterAlert alert{Data(status)};
  Data value;
  EXPECT_EQ(alert.getField(17, value), 0);
  EXPECT_EQ(hex(value), "05");
  EXPECT_EQ(alert.getField(18, value), 0);
  EXPECT_EQ(hex(value), "0102");
  EXPECT_EQ(alert.getField(19, value), 1168);
}

}  // namespace
}  // namespace kiv
