#include "bce/BceFixture.h"

namespace kiv::bce {
namespace {

using namespace std::string_literals;
using testing::ElementsAre;
using testing::IsEmpty;

class Alerts : public BceFixture {
protected:
  Alerts() { begin(); }
  ~Alerts() override { end(); }

  LONG capture(DWORD mask = 1, HWND window = nullptr) {
    return call("BceCaptureAlerts", 0, kPrinter, &mask, window ? window : program_->getWindow(), 0);
  }
  LONG release() { return call("BceReleaseAlerts", 0, kPrinter, 0); }
  LONG setJobControl(DWORD mode) { return call("BceSetJobControlMode", 0, kPrinter, mode, 0); }
  int alert(const std::string& bytes, DWORD handle = kPrinter) {
    return onAlert_(handle, reinterpret_cast<const BYTE*>(bytes.data()), static_cast<DWORD>(bytes.size()),
                    4711);
  }
};

const std::string kSwitchedOn = "\xA5\0\5\x50\xFF\1\0\0"s;

TEST_F(Alerts, AreChosenByTheOldBits) {
  for (auto [old, now] : std::initializer_list<std::pair<DWORD, DWORD>>{{0x400001, 0x100000},
                                                                        {0x3FF, 0x3FF},
                                                                        {0x400, 0},
                                                                        {0x800, 0x400},
                                                                        {0x8000, 0x4000},
                                                                        {0x10000, 0x80000},
                                                                        {0x20000, 0x8000},
                                                                        {0x100000, 0x40000},
                                                                        {0x200000, 0},
                                                                        {0x800000, 0x200000},
                                                                        {0x4000000, 0x1000000},
                                                                        {0x8000000, 0}}) {
    EXPECT_EQ(capture(old), 0);
    EXPECT_EQ(static_cast<DWORD>(number_), now) << std::hex << old;
    EXPECT_EQ(release(), 0);
  }
}

TEST_F(Alerts, BecomeMessages) {
  const struct {
    const char* device;
    std::string bytes;
    int answer;
    UINT message;  // 0 for none
  } cases[] = {
      {"CpdPrinter", kSwitchedOn, 0, 0x5F4},
      {"cpdprinter", "\xA5\0\x15\x50\xF0\x73\1\1\x10\1\x10\0"s + std::string(12, '\0'), 0, 0x640},
      {"CpdPrinter", "\xA5\0\x09\x40\xF0\x73\1\1\x08\1\x08\0"s, 0, 0},
      {"CpdPrinter", "\xA5\0\5"s, 87, 0},
      {"BpdPrinter", "\xA5\0\x08\x50\xF0\x73\0\0\0\0\1"s, 0, 0x63D},
      {"BpdPrinter", "\xA5\0\x08\x50\xF0\x73\0\0\0\0\2"s, 0, 0x63E},
      {"BpdPrinter", "\xA5\0\x08\x50\xF0\x73\0\0\0\0\4"s, 0, 0x63F},
      {"BpdPrinter", "\xA5\0\x08\x50\xF0\x73\0\0\0\0\3"s, 0, 0},
      {"BpdPrinter", "\xA5\0\x07\x50\xF0\x73\0\0\0\0"s, 0, 0},
      {"BpdPrinter", "\xA5\0\x12\x50\xF0\3\x80\1"s + std::string(13, '\0'), 0, 0x600},
      {"BpdPrinter", "\xA5\0\x11\x50\xF0\3\x80\1"s + std::string(12, '\0'), 0, 0},
      {"BpdPrinter", "\xA5\0\3\x50\xF1\x73"s, 0, 0},
      {"BpdPrinter", "\xA5"s, 0, 0},
      {"CpdScanner", kSwitchedOn, 1, 0},
      {"", kSwitchedOn, 1, 0},
  };
  ASSERT_EQ(capture(), 0);
  DWORD id = 0;
  for (const auto& [device, bytes, answer, message] : cases) {
    device_ = device;
    SCOPED_TRACE(testing::PrintToString(bytes));
    EXPECT_EQ(alert(bytes), answer);
    if (message == 0) {
      EXPECT_THAT(program_->takeMessages(), IsEmpty());
      continue;
    }
    EXPECT_THAT(program_->takeMessages(), ElementsAre(OldProgram::Message{message, id << 16 | kPrinter}));
    char buffer[30];
    WORD size = sizeof buffer;
    EXPECT_EQ(call("BceQueryAlerts", 0, id++, 0, 0, buffer, &size), 0);
    EXPECT_EQ(std::string(buffer, size), bytes.substr(5));
  }
}

TEST_F(Alerts, CanBeFetchedAgainAndAgain) {
  ASSERT_EQ(capture(), 0);
  for (int times = 0; times <= 0x8000; ++times) ASSERT_EQ(alert(kSwitchedOn), 0);
  EXPECT_EQ(program_->takeMessages().back(), (OldProgram::Message{kDsa, 0x80002001}))
      << "no sign in the upper half";
  char buffer[4] = "abc";
  WORD size = 2;
  EXPECT_EQ(call("BceQueryAlertsLM", 0, 5, 0, 0, buffer, &size), 3);
  EXPECT_EQ(size, 3);
  EXPECT_STREQ(buffer, "abc");
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(call("BceQueryAlerts", 0, 5, 0, 0, buffer, &size), 0);
    EXPECT_EQ(std::string(buffer, 3), "\1\0\0"s);
  }
  EXPECT_EQ(call("BceQueryAlerts", 0, 0x8001, 0, 0, buffer, &size), 1);
  EXPECT_EQ(call("Initialize"), 1);
  alert(kSwitchedOn);
  EXPECT_THAT(program_->takeMessages(), ElementsAre(OldProgram::Message{kDsa, kPrinter}));
}

TEST_F(Alerts, ComeUntilTheLastRelease) {
  EXPECT_EQ(release(), -8);
  EXPECT_EQ(capture(), 0);
  EXPECT_EQ(capture(), 0);
  called();
  EXPECT_EQ(release(), 0);
  EXPECT_THAT(called(), ElementsAre("ClosePrinter 4711 8193"));
  EXPECT_EQ(release(), 0);
  EXPECT_THAT(called(), ElementsAre("UnregisterForAlertsPrinter 4711 8193", "ClosePrinter 4711 8193"));
  EXPECT_EQ(release(), -8);
}

TEST_F(Alerts, GoToTheLastWindowThatWasTaken) {
  HWND other = OldProgram::makeWindow();
  ASSERT_EQ(capture(), 0);
  codes_ = {{"RegisterForAlertsPrinter", 5}};
  EXPECT_EQ(capture(1, other), 1);
  codes_ = {{"OpenPrinter", 5}};
  EXPECT_EQ(capture(1, other), -8);
  codes_ = {};
  DestroyWindow(other);
  // An alert comes while its registration still runs.
  part_ = [&](const RecordedCall& call) {
    LONG code = succeed(call);
    if (call.callback) alert(kSwitchedOn);
    return code;
  };
  EXPECT_EQ(alert(kSwitchedOn), 0);
  EXPECT_EQ(capture(), 0);
  EXPECT_THAT(program_->takeMessages(),
              ElementsAre(OldProgram::Message{kDsa, kPrinter}, OldProgram::Message{kDsa, 0x12001}));
  EXPECT_EQ(release(), 0);
  EXPECT_EQ(release(), 0);
  EXPECT_EQ(alert(kSwitchedOn), 0);
  EXPECT_THAT(program_->takeMessages(), IsEmpty()) << "nobody has captured the printer";
}

TEST_F(Alerts, TellHowJobsGoOn) {
  ASSERT_EQ(setJobControl(2), 0);
  EXPECT_EQ(number_, -1);
  EXPECT_EQ(onNotification_(kPrinter, 1, 1, nullptr, 0, 4711), 0) << "without a window";
  ASSERT_EQ(capture(), 0);
  transport_ = "VUD3";
  for (DWORD id = 1; id <= 9; ++id) EXPECT_EQ(onNotification_(0x4801, 1, id, nullptr, 0, 4711), 0);
  EXPECT_EQ(onNotification_(0x4801, 2, 1, nullptr, 0, 4711), 0);
  EXPECT_THAT(program_->takeMessages(),
              ElementsAre(OldProgram::Message{0x63C, 0x14801}, OldProgram::Message{0x63C, 0x34801},
                          OldProgram::Message{0x63C, 0x4801}, OldProgram::Message{0x601, 0x14801, 0x200}));
}

/// A printer on the network serves one computer: nothing may keep it open, nor close it under a program that prints.
TEST_F(Alerts, HoldAndCloseTheirOwnOpens) {
  for (auto [code, answer] : {std::pair(1, -8), {2, -10}, {5, 1}}) {
    codes_ = {{"RegisterForNotificationsPrinter", code}};
    EXPECT_EQ(setJobControl(2), answer);
    EXPECT_EQ(call("BceClose", 0, kPrinter), -8) << code;
  }
  codes_ = {};
  EXPECT_EQ(setJobControl(0x80), 1);
  EXPECT_EQ(setJobControl(3), 0);

  ASSERT_EQ(call("BceOpen", 0, kPrinter, 0), 0);
  EXPECT_EQ(setJobControl(1), 0) << "without mode 2";
  EXPECT_EQ(setJobControl(2), 0);
  EXPECT_EQ(setJobControl(2), 0);
  EXPECT_EQ(setJobControl(1), 0);
  EXPECT_EQ(call("BceClose", 0, kPrinter), 0);
  EXPECT_EQ(call("BceClose", 0, kPrinter), -8);

  EXPECT_EQ(capture(), 0);
  EXPECT_EQ(setJobControl(2), 0);
  EXPECT_EQ(release(), 0);
  EXPECT_EQ(call("BceClose", 0, kPrinter), -8);
}

}  // namespace
}  // namespace kiv::bce
