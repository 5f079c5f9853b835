/*
 * Sets what the scan core will say about the scanner, or stops, unplugs and adds devices, and then
 * reads the labels of the main window. Where a check takes time, the test clicks without waiting
 * for its end, watches the labels and moves the computer's clock on itself, so that long waits
 * pass at once. The Check Status button serves as a signal: it lacks the focus while a check runs
 * and has it again afterwards.
 */
#include "tests/kit/keepPicture.h"
#include "ui/scan/ScanProgramFixture.h"

namespace kiv {
namespace {

using testing::Contains;

class ScannerStates : public ScanProgramFixture {
protected:
  static std::string read(const DeskWindow& window) {
    return window.text(IDC_STATUS) + ", " + window.text(IDC_FEEDER);
  }
};

TEST_F(ScannerStates, ShowAndDecideWhetherToScan) {
  plugIn();
  lay({});
  DeskWindow window = open();
  // The feeder's label stays when nothing is said about it.
  const struct {
    // The flags are hexadecimal. 81 and 1 differ just in the feeder's label, and 101 turns the
    // READY of 1 into a paper jam.
    std::string flags, shown;
    bool isReady;
  } kCases[] = {
      {"10", "OFFLINE, No", false}, {"20", "POWERSAVE, No", false}, {"81", "READY, Yes", true},
      {"43", "BUSY, No", false},    {"40", "ERROR, No", false},     {"140", "PAPER JAM, No", false},
      {"C0", "ERROR, Yes", false},  {"45", "ERROR, No", false},     {"101", "PAPER JAM, No", false},
      {"1", "READY, No", true},
  };
  size_t scans = 0;
  for (const auto& [flags, shown, isReady] : kCases) {
    setAnswers("status " + flags + " 0");
    window.click(IDC_CHECK_STATUS);
    EXPECT_EQ(read(window), shown) << flags;
    window.click(IDC_SCAN);
    // A ready scanner adds one and any other state nothing, so the running total also reveals a
    // scan that should not have begun.
    scans += isReady;
    EXPECT_EQ(countTold("start of a scan"), scans) << flags;
  }
}

TEST_F(ScannerStates, WaitForALampWhileTheWindowLives) {
  plugIn();
  DeskWindow window = open();
  auto waitFor = [&](int label, const std::string& text) {
    desk_.until([&] { return window.text(label) == text; });
  };
  computer().setClockSpeed(0);  // each second comes when the test has seen the one before
  auto passSecond = [] { computer().jumpClock(std::chrono::seconds(1)); };

  // One answer is used up per second. The flags stay the same throughout: with 3 or 2 seconds left
  // they read WARMING, with 0 they read READY.
  setAnswers("status 48 3\nstatus 48 2\nstatus 48 0");
  window.clickNow(IDC_CHECK_STATUS);
  for (std::string seconds : {"3", "2"}) {
    waitFor(IDC_WARM_UP, seconds);
    EXPECT_EQ(read(window), "WARMING, No");
    EXPECT_FALSE(window.hasFocus(IDC_CHECK_STATUS));
    keepPicture(window, "Tultest-warming-" + seconds);
    passSecond();
  }
  waitFor(IDC_WARM_UP, "0");
  waitFor(IDC_STATUS, "READY");
  EXPECT_TRUE(window.hasFocus(IDC_CHECK_STATUS));

  // Another state ends the wait early and sets the seconds back to 0.
  setAnswers("status 48 3\nstatus 10 0");
  window.clickNow(IDC_CHECK_STATUS);
  waitFor(IDC_WARM_UP, "3");
  passSecond();
  waitFor(IDC_STATUS, "OFFLINE");
  EXPECT_EQ(window.text(IDC_WARM_UP), "0");

  // One that does not come to an end: ten seconds after the time that it has told.
  setAnswers("status 48 1\nstatus 48 5");
  window.clickNow(IDC_CHECK_STATUS);
  waitFor(IDC_WARM_UP, "1");
  passSecond();
  waitFor(IDC_WARM_UP, "5");
  // The limit is 1 + 10 = 11 seconds after the first answer. One second has passed already, so
  // this jump makes 12. The 5 told later does not extend the limit, or the check would still be
  // running.
  computer().jumpClock(std::chrono::seconds(11));
  desk_.until([&] { return window.hasFocus(IDC_CHECK_STATUS); });
  EXPECT_EQ(read(window), "WARMING, No");
  EXPECT_EQ(window.text(IDC_WARM_UP), "5");

  setAnswers("status 41 0");
  window.clickNow(IDC_CHECK_STATUS);
  waitFor(IDC_STATUS, "READY");
  EXPECT_EQ(window.text(IDC_WARM_UP), "0");
}

// The system waits for a device that has stopped, and the program for the system.
TEST_F(ScannerStates, AreAskedWhileTheWindowLives) {
  plugIn();
  DeskWindow window = open();
  device_->halt();
  window.clickNow(IDC_CHECK_STATUS);
  desk_.until([&] { return !window.hasFocus(IDC_CHECK_STATUS); });  // answered by the window, which waits
  EXPECT_EQ(window.text(IDC_STATUS), "");
  // As long as the patience of queryStatus, which then gives up and answers that the scanner is
  // offline.
  computer().jumpClock(std::chrono::seconds(10));
  desk_.until([&] { return window.text(IDC_STATUS) == "OFFLINE"; });
  EXPECT_TRUE(window.hasFocus(IDC_CHECK_STATUS));
  device_->goOn();
  // The first clicks may still meet the old question, so the test clicks until an answer comes
  // through.
  desk_.until([&] { return window.click(IDC_CHECK_STATUS).text(IDC_STATUS) == "READY"; });
}

TEST_F(ScannerStates, FollowTheScannerThatIsChosen) {
  plugIn();
  platform::Program second = computer().start("allinone --port 2 --serial CD34");
  // The second scanner has to be plugged in before the program starts and looks for devices.
  second.waitForOutput("plugged into port");
  DeskWindow window = open();
  window.click(IDC_SELECT_SOURCE);
  desk_.window("Choose Scanner.....").click(IDOK);
  EXPECT_EQ(answer(), "Please make a selction or press cancel.");
  // The refusal leaves the choice open, so the dialog is there again after the message.
  DeskWindow chooser = desk_.window("Choose Scanner.....");
  EXPECT_EQ(chooser.flaws(), "");
  keepPicture(chooser, "Tultest-156");
  chooser.key("Escape");
  EXPECT_EQ(window.text(IDC_SOURCE_NAME), "Scanner USB001");

  window.click(IDC_SELECT_SOURCE);
  desk_.window("Choose Scanner.....").choose(IDC_SCANNERS, "Scanner USB002").click(IDOK);
  EXPECT_EQ(window.text(IDC_SOURCE_NAME), "Scanner USB002");
  EXPECT_THAT(getCalls(), Contains("ScanInfo 15 Scanner USB002"));
  window.click(IDC_SCAN);
  second.waitForOutput("start of a scan");
  // With the first scanner gone, READY can only come from the second.
  device_->order("unplug");
  window.click(IDC_CHECK_STATUS);
  EXPECT_EQ(window.text(IDC_STATUS), "READY");

  // Of several scanners one has to be chosen for each type.
  window.choose(IDC_SCAN_TYPE, "WIA").click(IDC_SCAN);
  EXPECT_EQ(answer(), "Please select a scan source.");

  setAnswers("devices -26");
  window.click(IDC_SELECT_SOURCE);
  EXPECT_EQ(answer(), "SCANCORE_ERROR_MEMORYALLOC");
  desk_.window("Choose Scanner.....").key("Escape");
}

TEST_F(ScannerStates, SendNamesToTheDevicesPanel) {
  plugIn();
  DeskWindow window = open();
  window.click(IDC_SEND_NAMES);
  EXPECT_EQ(answer(), "Invalid number of App Names.");
  // The first click, with no name typed, adds no entry. "Notepad and more" has 16 characters, of
  // which the first 14 are sent.
  window.click(IDC_ADD_NAME).type(IDC_APP_NAME, "Notepad and more").click(IDC_ADD_NAME);
  window.type(IDC_APP_NAME, "Mail").click(IDC_ADD_NAME).type(IDC_APP_NAME, "Fax").click(IDC_ADD_NAME);
  window.choose(IDC_APP_NAMES, "Mail")
      .click(IDC_REMOVE_NAME)
      .type(IDC_CODE_PAGE, "1252")
      .click(IDC_SEND_NAMES);
  // "Mail" was removed again, so two names follow the code page. Sending them also empties the
  // list.
  EXPECT_THAT(getCalls(), Contains("names 1252|Notepad and mo|Fax"));
  EXPECT_TRUE(window.rows(IDC_APP_NAMES).empty());
}

}  // namespace
}  // namespace kiv
