#include <gmock/gmock.h>

#include "framework/settings/RegistryKey.h"
#include "outside/rlqx/CommandLine.h"
#include "outside/rlqx/SettingsKey.h"
#include "platform/computer/Bytes.h"
#include "ui/util/options/PlayedOptions.h"

using namespace kiv;

namespace {

TEST(CommandLine, TakesNamesWithBlanks) {
  const struct {
    const char *arguments, *printer, *model;
    int topic;
  } kLines[] = {{"/F=Office /T=400", "Office", "", 400},
                {"/F=\"My / Office\" /T=305 /L=a", "My / Office", "", 305},
                {"\"/F=My Printer\" /T=305", "My Printer", "", 305},  // as shells put it
                {"/m=Vorn X100 Series", "", "Vorn X100 Series", 100},
                {"/T=5 /F=\\\\PC\\Office ", "\\\\PC\\Office", "", 5},
                {"", "", "", 100}};
  for (auto& [arguments, printer, model, topic] : kLines) {
    const CommandLine line = CommandLine::parse(arguments);
    EXPECT_EQ(line.printer, printer) << arguments;
    EXPECT_EQ(line.model, model) << arguments;
    EXPECT_EQ(line.topic, topic) << arguments;
  }
}

/// The first reason that holds decides.
TEST(PrinterFacts, BecomeAStatus) {
  using Facts = PrinterFacts;
  constexpr LONG kOkay = PRINTER_PRINTING_AND_OKAY, kError = PRINTER_PRINTING_AND_ERROR,
                 kIdle = PRINTER_IDLE_AND_OKAY;
  const struct {
    DWORD port;
    LONG state;
    int code;
    bool standsStill, isPrinting;
    Facts::Alert trouble;
    int status;
    Facts::Alert alert;
  } kRows[] = {
      {PORTINFO::kUsb, kIdle, 0, false, false, {}, STATUSINFO::kReady, {}},
      {PORTINFO::kUsb, kIdle, 0, false, true, {}, STATUSINFO::kPrinting, {}},
      {PORTINFO::kUsb, kOkay, 1, false, false, {}, STATUSINFO::kPrinting, {}},
      {PORTINFO::kUsb, kOkay, 1, true, false, {}, STATUSINFO::kNeedsHelp, {1, 2}},
      {PORTINFO::kUsb, kIdle, 997, false, false, {}, STATUSINFO::kNeedsHelp, {1, 2}},
      {PORTINFO::kUsb, kOkay, 997, true, true, {0x80, 2}, STATUSINFO::kNeedsHelp, {0x80, 2}},
      {PORTINFO::kUsb, kIdle, 1460, false, false, {0x80, 2}, STATUSINFO::kSilent, {}},
      {PORTINFO::kUsb, kError, 0, false, false, {0x80, 2}, STATUSINFO::kSilent, {}},
      {PORTINFO::kNetwork, kError, 0, false, false, {}, STATUSINFO::kNeedsHelp, {1, 2}},
      {PORTINFO::kNetwork, kError, 1227, true, false, {0x80, 2}, STATUSINFO::kReplaced, {}},
  };
  for (auto& row : kRows) {
    Facts facts;
    facts.portType = row.port;
    facts.state = row.state;
    facts.code = row.code;
    facts.standsStill = row.standsStill;
    facts.isPrinting = row.isPrinting;
    facts.trouble = row.trouble;
    facts.isKnown = true;
    Facts::Alert alert;
    EXPECT_EQ(facts.judge(alert), row.status) << &row - kRows;
    EXPECT_EQ(alert, row.alert) << &row - kRows;
  }
}

/// Until there was an answer, or none for too long.
TEST(PrinterFacts, SayNothingThatNobodyKnows) {
  PrinterFacts facts;
  PrinterFacts::Alert alert;
  EXPECT_EQ(facts.judge(alert), STATUSINFO::kAsked);
  facts.takeAnswer(Data("nonsense"));
  EXPECT_EQ(facts.judge(alert), STATUSINFO::kReady);
  facts.askedAt = GetTickCount() - 19'000;
  EXPECT_EQ(facts.judge(alert), STATUSINFO::kReady);
  facts.askedAt = GetTickCount() - 20'000;
  EXPECT_EQ(facts.judge(alert), STATUSINFO::kSilent);
}

TEST(PrinterFacts, SurviveTornAnswers) {
  const std::string whole = platform::bytesOf(
      "A5 00 26 40 E0 81 00 F0 00*7 00 11 01 01 00 12 02 80 02 00 20 0E 02 64 64 64 64 FF FF FF 50 30 00 00 "
      "00 00");
  for (size_t size = 0; size < whole.size(); ++size) {
    PrinterFacts facts;
    facts.takeAnswer(Data(whole.substr(0, size)));
    facts.takeAlert(Data(whole.substr(0, size)));
    EXPECT_FALSE(facts.supplies) << size;
  }
  PrinterFacts facts;
  facts.takeAnswer(Data(whole));
  EXPECT_TRUE(facts.isPrinting && facts.supplies && facts.supplies->levels[3] == 100);
}

class Settings : public testing::Test {
protected:
  static constexpr char kKey[] = "Software\\VornInkJet\\IJPrtSettings\\OFN1";

  ~Settings() override { RegistryKey::recurseDeleteKey("Software\\VornInkJet"); }

  static DWORD number(const char* name) {
    DWORD value = 0xBAD;
    RegistryKey(kKey).getValue(name, value);
    return value;
  }

  const OutsideLibrary options_ = PlayedOptions().load();
  const SettingsKey settings_{"Office"};
  PrinterReport report_ = settings_.readLast("USB001");
};

TEST_F(Settings, KeepAlignmentAndCartridgesForTheDriver) {
  report_.ink.iChangedCartCount2 = 1;
  report_.ink.iLogCartID2 = 0x71;
  EXPECT_EQ(settings_.writeCartridges(report_.ink), 0);
  settings_.read(report_);
  EXPECT_EQ(report_.ink.iSavedCartID2, 0x71u);
  EXPECT_EQ(report_.ink.iCart1AlignRequired, 0u);
  EXPECT_EQ(report_.ink.iCart2AlignRequired, 1u);

  report_.alignment.iAlign7 = 12;
  report_.alignment.iAlign10 = 9;
  EXPECT_EQ(settings_.writeAlignment(report_.alignment), 0);
  EXPECT_EQ(number("AlignG"), 12u);
  EXPECT_EQ(number("AlignP"), 9u);
  EXPECT_EQ(number("AlignA"), 0xBADu) << "no value was chosen";
  settings_.read(report_);
  EXPECT_EQ(report_.ink.iCart2AlignRequired, 0u);
}

TEST_F(Settings, RemindAfterAWeek) {
  SYSTEMTIME now;
  GetLocalTime(&now);
  auto isDue = [&](DWORD wanted, const std::string& since) {
    RegistryKey key(kKey);
    key.setValue("showzunoreminder_keyname", wanted);
    key.setValue("zunoinstalltime_keyname", since);
    return settings_.isReminderDue("IDO_SHOWZUNOREMINDER_KEYNAME", "IDO_ZUNOINSTALLTIME_KEYNAME");
  };
  char today[20];
  snprintf(today, sizeof today, "%02d%02d%04d", now.wMonth, now.wDay, now.wYear);
  EXPECT_FALSE(isDue(1, today));
  EXPECT_TRUE(isDue(1, "02282024"));
  EXPECT_FALSE(isDue(0, "02282024"));
  for (const char* nonsense : {"", "02302024", "soon"}) EXPECT_FALSE(isDue(1, nonsense)) << nonsense;
}

}  // namespace
