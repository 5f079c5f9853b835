/*
 * Drives the Data Director page of the running program and checks what comes of it: the calls that
 * the scan core has logged, the files written, and how often the device began a scan. The fixture
 * leaves each test on that page with a red sheet in the scanner. Replies of the scan core are set
 * before the click that uses them up.
 */
#include "ui/scan/ScanProgramFixture.h"

namespace kiv {
namespace {

using testing::ElementsAre;

class Sending : public ScanProgramFixture {
protected:
  Sending() {
    installProduct({"windows"});
    // The device comes before the program, which would otherwise report that none is attached and
    // end.
    plugIn();
    lay({kRed});
    window_.emplace(open());
    window_->choose(IDC_TABS, "Data Director");
  }
  /// Those that send, and with `settings` those of the scan that are not 0.
  std::vector<std::string> sendAndRead(const std::vector<std::string>& wanted) {
    // The log also holds the calls from before the click, so its old length marks where the new
    // ones begin.
    const size_t before = getCalls().size();
    window_->click(IDC_SEND);
    std::vector<std::string> calls = getCalls();
    calls.erase(calls.begin(), calls.begin() + static_cast<ptrdiff_t>(before));
    // A call stays if it begins with one of the wanted texts. With an empty list none stays, so
    // sendAndRead({}) is just a click on Send.
    std::erase_if(calls, [&](auto& call) {
      return std::ranges::none_of(wanted, [&](auto& begin) { return call.starts_with(begin); });
    });
    return calls;
  }

  static constexpr int kFileName = 103;
  std::optional<DeskWindow> window_;
};

TEST_F(Sending, ScansAnewForEachDestination) {
  window_->click(IDC_TO_CLIPBOARD).click(IDC_TO_WALLPAPER);
  EXPECT_FALSE(window_->isChecked(IDC_TO_PRINTER));
  EXPECT_THAT(sendAndRead({"SCSendInfo 1 ", "ScanCore 1 "}),
              ElementsAre("SCSendInfo 1 6", "ScanCore 1 = 0", "SCSendInfo 1 4", "ScanCore 1 = 0"));
  EXPECT_EQ(countTold("start of a scan"), 2u);
  // A page of 8.5 by 11 inches at 150 dots has 1275 x 1650 pixels. A row of 3825 bytes is padded
  // to 3828, and 3828 * 1650 + 54 bytes of headers make 6316254.
  EXPECT_EQ(computer().read("C:\\scan\\wallpaper.bmp").size(), 6'316'254u);
}

TEST_F(Sending, ScansTheChosenArea) {
  window_->choose(IDC_TABS, "Scan Processing").type(IDC_LEFT, "2").type(IDC_TOP, "8");
  window_->type(IDC_WIDTH, "2").type(IDC_HEIGHT, "1");
  const std::string part = sendToFile(*window_, "C:\\part.bmp");
  // Two inches are 300 pixels or 900 bytes a row, which needs no padding, and one inch is 150
  // rows.
  EXPECT_EQ(part.size(), 54u + 150 * 900);
  // A bitmap stores blue, green, red, so this is the colour C82800. The length is given because
  // the text begins with a zero byte.
  EXPECT_EQ(part.substr(54, 3), std::string("\x00\x28\xC8", 3));
}

TEST_F(Sending, GivesTextProgramsAFinePicture) {
  window_->click(IDC_TO_APPLICATION).choose(IDC_APPLICATION, "Notepad").click(IDC_OCR);
  EXPECT_EQ(window_->text(IDC_APPLICATION_PATH), "C:\\WINDOWS\\NOTEPAD.EXE");
  EXPECT_EQ(getCalls().back(), "SCSendInfo 39 12");
  EXPECT_THAT(sendAndRead({"ScanInfo 9", "SCSendInfo 15", "ScanCore 1 "}),
              ElementsAre("ScanInfo 9 150 150", "ScanInfo 9 300 300", "SCSendInfo 15 1", "ScanCore 1 = 0",
                          "SCSendInfo 15 0"));
  desk_.until([] { return computer().read("C:\\started.txt").find("application.bmp") != std::string::npos; });

  window_->choose(IDC_APPLICATION, "Quenlor Photo Editor");
  EXPECT_EQ(answer(), "Cannot find Photo Editor file");
  EXPECT_EQ(window_->text(IDC_APPLICATION_PATH), "C:\\WINDOWS\\system32\\vimpel.exe");
  EXPECT_EQ(window_->text(IDC_APPLICATION_TYPES), "JPG");
}

TEST_F(Sending, ChangesOnlyWhatWasChosen) {
  // The folder has a dot in its name, which must not pass for the file's extension: "scan" still
  // gets its ".tif".
  std::filesystem::create_directories(computer().file("C:\\a.b"));
  window_->choose(IDC_FILE_TYPE, "TIF").click(IDC_BROWSE_FILE);
  desk_.window("Save As").type(kFileName, "C:\\a.b\\scan").key("Enter");
  EXPECT_EQ(window_->text(IDC_FILE_NAME), "C:\\a.b\\scan.tif");
  for (int button : {IDC_BROWSE_FILE, IDC_BROWSE_APPLICATION}) {
    const int field = button == IDC_BROWSE_FILE ? IDC_FILE_NAME : IDC_APPLICATION_PATH;
    const std::string before = window_->text(field);
    window_->click(button);
    desk_.window().key("Escape");
    EXPECT_EQ(window_->text(field), before);
  }
  window_->click(IDC_BROWSE_FILE);
  // The dialog opens with the current name, and Home puts the new text before it.
  desk_.window("Save As").key("Home").type("my ").key("Enter");
  EXPECT_EQ(window_->text(IDC_FILE_NAME), "C:\\a.b\\my scan.tif");
  setAnswers("1 0\n1 0");  // there is no printer
  window_->click(IDC_PRINTER_SETTINGS).type(IDC_JOB_NAME, "Photos").click(IDC_PRINTER_OK);
  EXPECT_THAT(sendAndRead({"SCSendInfo 27"}), ElementsAre("SCSendInfo 27 Photos"));
  // Cancel goes back to the first name, and not to the one that was confirmed before.
  window_->click(IDC_PRINTER_SETTINGS).click(IDC_PRINTER_CANCEL);
  EXPECT_THAT(sendAndRead({"SCSendInfo 27"}), ElementsAre("SCSendInfo 27 Tultest"));
}

TEST_F(Sending, TurnsItsSwitchesOffAgainAfterAFailure) {
  // The first send fails with -5, the second succeeds. The switch in the scan core goes back to 0
  // even after the failure, while the box keeps its tick until a send has worked.
  setAnswers("1 -5\n1 0");
  window_->click(IDC_FAST_PATH);
  EXPECT_THAT(sendAndRead({"SCSendInfo 17"}), ElementsAre("SCSendInfo 17 1", "SCSendInfo 17 0"));
  EXPECT_EQ(answer(), "SCANCORE_ERROR_SENDINGTOPRINTER");
  EXPECT_TRUE(window_->isChecked(IDC_FAST_PATH));
  sendAndRead({});
  EXPECT_FALSE(window_->isChecked(IDC_FAST_PATH));
}

TEST_F(Sending, TakesAFileInPlaceOfAScan) {
  sendToFile(*window_, "C:\\one.bmp");
  window_->choose(IDC_TABS, "Data Director").click(IDC_USE_FILE).click(IDC_DIRECTOR_LOAD_IMAGE);
  desk_.window("Open").type(kFileName, "C:\\one.bmp").key("Enter");
  EXPECT_EQ(window_->text(IDC_SOURCE_FILE), "C:\\one.bmp");
  EXPECT_EQ(colourAt(*window_, 162, 486), "C82800");
  EXPECT_THAT(sendAndRead({"SCSendInfo 7"}), ElementsAre("SCSendInfo 7 C:\\one.bmp"));
  // The one scan is that of sendToFile; the send after it took the picture from the file.
  EXPECT_EQ(countTold("start of a scan"), 1u);

  window_->type(IDC_SOURCE_FILE, "C:\\gone.bmp").click(IDC_SEND);
  EXPECT_EQ(answer(), "SCANCORE_ERROR_INDIB");
}

}  // namespace
}  // namespace kiv
