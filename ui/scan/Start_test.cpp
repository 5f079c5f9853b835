/*
 * Starts the program under different conditions and with different arguments, and judges it by its
 * messages, its exit code, the calls it made and the scans the device began. Within a test the
 * steps build on each other: files, devices and counts carry over from one start to the next.
 */
#include "ui/scan/ScanProgramFixture.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::IsSupersetOf;

class ScanStart : public ScanProgramFixture {
protected:
  static std::vector<std::string> lastCalls(size_t count) {
    std::vector<std::string> calls = getCalls();
    // With fewer calls than asked for, min keeps the iterator inside the list and all of them are
    // returned.
    calls.erase(calls.begin(), calls.end() - static_cast<ptrdiff_t>(std::min(count, calls.size())));
    return calls;
  }
};

TEST_F(ScanStart, NeedsAScanCoreAndAScanner) {
  const auto core = computer().file("C:\\WINDOWS\\system32\\vr__scw.dll");
  const auto away = computer().root() / "away.dll";
  std::filesystem::rename(core, away);
  start();
  EXPECT_EQ(answer(), "Cannot find *scw.dll");
  EXPECT_EQ(answer(), "Error loading *scw.dll");
  EXPECT_EQ(program_->wait(), 0u);

  // Now the file is found but can't be loaded, so the first message changes too. The stream is a
  // temporary and has closed the file before the program starts.
  std::ofstream(core) << "This is no library";
  start();
  EXPECT_EQ(answer(), "Error loading *scw.dll");
  EXPECT_EQ(answer(), "Error loading *scw.dll");
  EXPECT_EQ(program_->wait(), 0u);

  // Puts the real library back over the false one.
  std::filesystem::rename(away, core);
  start();
  EXPECT_EQ(answer(), "There are no devices attached!");
  EXPECT_EQ(program_->wait(), 0u);

  plugIn();
  DeskWindow window = open();
  EXPECT_EQ(window.text(IDC_SOURCE_NAME), "Scanner USB001");
  EXPECT_EQ(window.text(IDC_CODE_TYPE), "EMEA");
  EXPECT_EQ(window.text(IDC_RESOLUTION_X), "150");
  EXPECT_EQ(window.text(IDC_RESOLUTION_Y), "150");
  EXPECT_EQ(readArea(window), "0 0 8.5 11");
  window.key("Enter").key("Escape");
  EXPECT_EQ(program_->wait(), 0u);
}

TEST_F(ScanStart, MayBeMinimised) {
  plugIn();
  start("-102");
  // The window is looked at only after the last calls of the start have been logged.
  desk_.until([] { return lastCalls(2) == std::vector<std::string>{"ScanInfo 9 150 150", "ScanInfo 5 2"}; });
  DeskWindow small = desk_.window("Tultest");
  EXPECT_LT(small.area().height, 40);
  EXPECT_EQ(countTold("start of a scan"), 0u);
  small.close();

  // With quotes and a space the argument no longer counts as -102, and the window opens at full
  // size.
  start("\"-102 \"");
  EXPECT_GT(desk_.window("Tultest").area().height, 400);
}

TEST_F(ScanStart, MaySendAScanAndEnd) {
  plugIn();
  lay({});
  start("-105");
  EXPECT_EQ(program_->wait(), 0u);
  EXPECT_THAT(lastCalls(4),
              ElementsAre("ScanInfo 9 150 150", "ScanInfo 5 2", "SCSendInfo 1 2", "ScanCore 1 = 0"));

  constexpr int kFileName = 103;
  start("-106");
  desk_.window("Save As").type(kFileName, "C:\\out.bmp").key("Enter");
  EXPECT_EQ(program_->wait(), 0u);
  EXPECT_EQ(computer().read("C:\\out.bmp").size(), 6'316'254u);

  start("-106");
  desk_.window("Save As").key("Escape");
  // The two scans are those of the starts with -105 and -106 above. Escape in the file dialog
  // added none and left the program open, so it has to be closed by hand.
  EXPECT_EQ(countTold("start of a scan"), 2u);
  desk_.window("Tultest").click(IDC_SCAN_CANCEL);
  EXPECT_EQ(program_->wait(), 0u);
}

TEST_F(ScanStart, MayDoWhatTheDevicesPanelSays) {
  plugIn();
  // The first run ends by itself without a scan. The second, with another last answer and
  // argument, stays open with the application ticked as destination.
  setAnswers("codetype 0\ncodetype 1");
  start("-1047");
  EXPECT_EQ(program_->wait(), 0u);
  EXPECT_EQ(countTold("start of a scan"), 0u);

  setAnswers("codetype 0\ncodetype 2");
  start("-104");
  DeskWindow window = desk_.window("Tultest");
  EXPECT_EQ(window.chosen(IDC_TABS), "Data Director");
  EXPECT_TRUE(window.isChecked(IDC_TO_APPLICATION));
  EXPECT_FALSE(window.isChecked(IDC_TO_PRINTER));
}

}  // namespace
}  // namespace kiv
