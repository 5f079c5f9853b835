#include "platform/computer/TestKey.h"
#include "ui/status/PlayedHost.h"

namespace kiv {
namespace {

constexpr char kAlignment[] = "Align Cartridges", kReminder[] = "Office";

struct Centre : PlayedHost {
  int choosePrinter(std::string list) {
    return on([&] { return call<centre::ChoosePrinter>("TSAChoosePrinter", list.data()); }).get();
  }
};

TEST_F(Centre, LivesAsLongAsOneOfItsWindows) {
  init(100).get();
  EXPECT_EQ(display(304).get(), 1);
  desk.window(kMainWindow).close();
  EXPECT_EQ(asked(), "1 7");
  EXPECT_EQ(update(), 1);
  desk.window(kAlignment).close();
  EXPECT_EQ(asked(), "1 7 8 6");
  EXPECT_EQ(GetModuleHandleA("vrkatsar.dll"), nullptr);
  EXPECT_EQ(update(), 0);
  EXPECT_EQ(display(100).get(), 0);
}

TEST_F(Centre, OutlivesTheReminderBesideAWizard) {
  init(304).get();
  EXPECT_EQ(display(649).get(), 1);
  desk.window(kReminder).close();
  desk.window(kAlignment).close();
  EXPECT_EQ(asked(), "1 7 8 8 6");
}

TEST_F(Centre, BeginsAnewWhileTheHostHearsOfItsEnd) {
  atEnd = [this] { call<centre::Init>("TSAInit", kPrinter, 100, &status, &port, note); };
  init(214).get();
  desk.window(kMainWindow).close();
  EXPECT_EQ(asked(), "6 6");
}

TEST_F(Centre, GivesWayToANewOneWithoutAWord) {
  init(100).get();
  init(304).get();
  EXPECT_FALSE(desk.has(kMainWindow));
  desk.window(kAlignment).close();
  EXPECT_EQ(asked(), "1 7 8 6");
}

// A modal wizard runs inside TSAInit, and so do the calls that come meanwhile.
TEST_F(Centre, EndsUnderAModalWizard) {
  auto result = init(405);
  EXPECT_EQ(display(649).get(), 1);
  desk.window(kReminder);
  on([this] { return call<centre::TerminateNow>("TSATerminateNow"); }).get();
  EXPECT_EQ(result.get(), 0);
  EXPECT_EQ(desk.list(), "");
  EXPECT_EQ(GetModuleHandleA("vrkatsar.dll"), nullptr);
  EXPECT_EQ(GetModuleHandleA("vrkatsab.dll"), nullptr);
}

TEST_F(Centre, ChoosesAPrinterOnlyForItself) {
  init(100).get();
  EXPECT_EQ(choosePrinter({"Office\0Home\0", 12}), 0);
  desk.window(kMainWindow).close();
  EXPECT_EQ(asked(), "6");
}

}  // namespace
}  // namespace kiv
