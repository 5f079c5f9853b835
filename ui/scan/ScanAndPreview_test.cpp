/*
 * Drives the whole program with a scanner that the tests control, from the click on a button to
 * the pixels and files that result. Each test plugs the device in, lays squares on the glass and
 * opens the window before it clicks. The numbers share one geometry: the red square covers 2.0 to
 * 4.0 inches across and 8.0 to 10.0 down, and the canvas shows 54 pixels to the inch except on the
 * small displays. Failures come from answers set for single scan core functions, or from
 * unplugging.
 */
#include "tests/kit/keepPicture.h"
#include "ui/scan/ScanProgramFixture.h"

namespace kiv {
namespace {

using testing::HasSubstr;

constexpr char kRedOnCanvas[] = "C82800", kWhite[] = "FFFFFF";

class ScanAndPreview : public ScanProgramFixture {
protected:
  static void setResolution(DeskWindow& window, const std::string& dpi) {
    window.type(IDC_RESOLUTION_X, dpi).type(IDC_RESOLUTION_Y, dpi);
  }
  static long countCalls(const std::string& call) { return std::ranges::count(getCalls(), call); }
};

std::string bytesAt(const std::string& file, size_t at, size_t count) {
  // substr throws when it starts behind the end, so a file that is too short gives an empty text
  // and a failed comparison instead.
  return file.substr(std::min(at, file.size()), count);
}

TEST_F(ScanAndPreview, ScansAndSendsWhatWasScanned) {
  plugIn();
  lay({kRed});
  DeskWindow window = open();
  setResolution(window, "100");
  window.click(IDC_SCAN);
  // 162 / 54 = 3.0 and 486 / 54 = 9.0 inches, the middle of the square.
  EXPECT_EQ(colourAt(window, 162, 486), kRedOnCanvas);
  EXPECT_EQ(colourAt(window, 50, 50), kWhite);
  EXPECT_EQ(window.text(IDC_STATUS), "READY");
  EXPECT_EQ(window.text(IDC_FEEDER), "No");
  EXPECT_TRUE(window.isEnabled(IDC_SCAN));
  EXPECT_TRUE(window.hasFocus(IDC_SCAN));
  EXPECT_FALSE(desk_.has("Progress. . . ."));
  keepPicture(window, "Tultest-scanned");

  const std::string colour = sendToFile(window, "C:\\one.bmp");
  // 850 x 1100 pixels of 3 bytes: a row of 2550 is padded to 2552, and 2552 * 1100 + 54 for the
  // headers is 2,807,254.
  EXPECT_EQ(colour.size(), 2'807'254u);
  // 3937 pixels per metre, low byte first, which is 100 dpi.
  EXPECT_EQ(bytesAt(colour, 38, 8), std::string("\x61\x0F\0\0\x61\x0F\0\0", 8));
  // (763,702 - 54) / 2552 is row 299 from the bottom, so row 800 from the top, with 600 bytes left
  // over: pixel 200, the square's upper left corner, as blue, green, red.
  EXPECT_EQ(bytesAt(colour, 763'702, 3), std::string("\x00\x28\xC8", 3));
  EXPECT_EQ(countTold("start of a scan"), 1u);

  window.choose(IDC_SCAN_COLOURS, "Gray (8 bits)").click(IDC_SCAN);
  const std::string grey = sendToFile(window, "C:\\grey.bmp");
  // Rows of 852 bytes, and 1024 bytes of palette after the headers; the offset below is the same
  // pixel, whose grey is 0.299 * 200 + 0.587 * 40 = 83, or 0x53.
  EXPECT_EQ(grey.size(), 938'278u);
  EXPECT_EQ(bytesAt(grey, 256'026, 1), "\x53");
  window.choose(IDC_SCAN_COLOURS, "Black/White (1 bits)").click(IDC_SCAN);
  EXPECT_EQ(sendToFile(window, "C:\\bw.bmp").size(), 118'862u);
}

TEST_F(ScanAndPreview, PreviewsAndScansThePartThatWasDragged) {
  plugIn();
  lay({kRed});
  DeskWindow window = open();
  setResolution(window, "100");
  window.click(IDC_PREVIEW);
  // Place 4 in the table of ScanCore is getPreviewBand, so these are the requests for bands that
  // answered 0.
  EXPECT_EQ(countCalls("ScanCore 4 = 0"), 10);
  EXPECT_EQ(readArea(window), "2.0 7.9 2.0 2.0");
  EXPECT_EQ(colourAt(window, 162, 486), kRedOnCanvas);
  desk_.until([&] { return colourAt(window, 108, 480) != colourAt(window, 112, 480); });  // the dotted line
  keepPicture(window, "Tultest-preview");

  // From the lower right corner, 216 / 54 = 4.0 inches across, to 300 / 54 = 5.6, so the width
  // becomes 3.6 and the left edge stays.
  drag(window, {{216, 536}, {217, 537}, {300, 500}});
  EXPECT_EQ(readArea(window), "2.0 7.9 3.6 1.3");
  window.click(IDC_SCAN);
  const std::string part = sendToFile(window, "C:\\part.bmp");
  EXPECT_EQ(part.size(), 140'454u);
  constexpr size_t kHead = 54, kRow = 1080;
  const std::string white(kRow, '\xFF');
  std::string coloured;
  for (int i = 0; i < 200; ++i) coloured += std::string("\x00\x28\xC8", 3);
  coloured.append(160 * 3, '\xFF');
  // Rows lie bottom up in the file. The area starts at 7.9 inches and the square at 8.0, hence 10
  // white rows at 100 dpi.
  for (size_t row = 0; row < 130; ++row)
    ASSERT_EQ(bytesAt(part, kHead + (129 - row) * kRow, kRow), row < 10 ? white : coloured) << row;

  window.click(IDC_PREVIEW);
  EXPECT_EQ(readArea(window), "2.0 7.9 2.0 2.0");
  std::vector<std::pair<int, int>> left;
  // Dragged from inside, the rectangle moves; 150 pixels are 2.8 inches, more than the 2.0 there
  // are, so it stops at the edge with its size unchanged.
  for (int x = 150; x >= 0; x -= 10) left.emplace_back(x, 480);
  drag(window, left);
  EXPECT_EQ(readArea(window), "0 7.9 2.0 2.0");

  lay({});
  window.click(IDC_PREVIEW);
  // With no crop found, cropAutomatically falls back to the whole page.
  EXPECT_EQ(readArea(window), "0 0 8.5 11.0");
}

TEST_F(ScanAndPreview, FitASmallDisplay) {
  for (const auto& [display, width, height] : {std::tuple("800x572", 800, 572), {"1024x600", 1024, 600}}) {
    computer().set("screen", display);
    plugIn();
    lay({kRed});
    DeskWindow window = open();
    const platform::Area area = window.area();
    EXPECT_LE(area.width, width);
    EXPECT_LE(area.height, height);
    window.click(IDC_PREVIEW);
    EXPECT_EQ(readArea(window), "2.0 7.9 2.0 2.0");
    const platform::Area canvas = window.area(IDC_CANVAS);
    EXPECT_EQ(colourAt(window, canvas.width * 3 / 8, canvas.height * 9 / 11), kRedOnCanvas);
    EXPECT_EQ(colourAt(window, canvas.width / 8, canvas.height * 9 / 11), kWhite);
    for (const char* page : {"Scan Processing", "Image Processing", "Data Director"}) {
      window.choose(IDC_TABS, page);
      EXPECT_EQ(window.flaws(), "") << display << ", " << page;
      keepPicture(window, std::string("Tultest-") + display + "-" + page);
    }
    window.close();
    program_.reset();
    device_.reset();
  }
}

TEST_F(ScanAndPreview, ScansEachOfSeveralPhotos) {
  plugIn();
  lay({kRed, kBlue});
  DeskWindow window = open();
  window.click(IDC_MAGIC_CHOP);
  EXPECT_FALSE(window.isChecked(IDC_AUTO_CROP));
  window.click(IDC_PREVIEW);
  keepPicture(window, "Tultest-regions");
  for (auto [x, y] : {std::pair(270, 100), {378, 161}, {300, 54}, {108, 500}, {216, 536}, {150, 429}})
    EXPECT_EQ(colourAt(window, x, y), "000000") << x << ' ' << y;
  EXPECT_EQ(readArea(window), "0 0 8.5 11");

  const std::string first = computer().read("C:\\scan\\region1.bmp"),
                    second = computer().read("C:\\scan\\region2.bmp");
  // 2.0 inches at 150 dpi are 300 pixels: 300 * 900 + 54. findRegions has to take the resolution
  // from the fields again, since the preview set 75.
  EXPECT_EQ(first.size(), 270'054u);
  EXPECT_EQ(second.size(), 270'054u);
  EXPECT_EQ(bytesAt(first, 54, 3), std::string("\xC8\x5A\x00", 3));
  EXPECT_EQ(bytesAt(second, 54, 3), std::string("\x00\x28\xC8", 3));
}

TEST_F(ScanAndPreview, NamesFailuresAndGoesOn) {
  plugIn();
  lay({kRed});
  DeskWindow window = open();
  const struct {
    const char *answers, *name;
    int button;
  } kCases[] = {{"3 -14", "SCANCORE_PARAM_IN_USE", IDC_SCAN},
                {"3 1", "", IDC_SCAN},
                {"4 -5", "SCANCORE_NOTENOUGHMEMORY", IDC_PREVIEW},
                {"4 -\n4 -\n4 256", "SCANNER_STATUS_PAPER_JAM_IN_ADF", IDC_PREVIEW},
                {"17 -1", "SCANCORE_DIB_ERROR", IDC_PREVIEW}};
  // findRegions, place 17, is called only while this box is checked.
  window.click(IDC_MAGIC_CHOP);
  for (const auto& [answers, name, button] : kCases) {
    setAnswers(answers);
    window.click(button);
    EXPECT_EQ(answer(), name) << answers;
    EXPECT_TRUE(window.isEnabled(button));
  }
  window.click(IDC_MAGIC_CHOP).click(IDC_PREVIEW);
  EXPECT_EQ(readArea(window), "2.0 7.9 2.0 2.0");
}

TEST_F(ScanAndPreview, KeepsThePictureUntilThereIsANewOne) {
  plugIn();
  lay({kRed});
  DeskWindow window = open();
  window.click(IDC_PREVIEW);
  lay({kBlue});
  const struct {
    std::string answers, width, message;
    int button;
  } kCases[] = {{"3 -14", "8.5", "SCANCORE_PARAM_IN_USE", IDC_SCAN},
                {"", "0", "SCANCORE_INVALID_ARGUMENT_PASSED", IDC_SCAN},
                {"4 -\n4 -\n4 256", "8.5", "SCANNER_STATUS_PAPER_JAM_IN_ADF", IDC_PREVIEW}};
  // In the last case two bands come before the jam, so preview() has to draw the old picture over
  // them.
  for (const auto& [answers, width, message, button] : kCases) {
    setAnswers(answers);
    window.type(IDC_WIDTH, width).click(button);
    EXPECT_EQ(answer(), message);
    EXPECT_EQ(colourAt(window, 162, 486), kRedOnCanvas) << message;
    EXPECT_EQ(colourAt(window, 324, 108), kWhite) << message;  // where the bands of a preview are blue
  }
  const size_t scans = countTold("start of a scan");
  EXPECT_NE(sendToFile(window, "C:\\kept.bmp"), "");
  EXPECT_EQ(countTold("start of a scan"), scans);
  drag(window, {{216, 536}, {217, 537}, {300, 500}});  // a corner of the rectangle, which has stayed, too
  EXPECT_EQ(readArea(window), "2.0 7.9 3.6 1.3");
}

TEST_F(ScanAndPreview, CanBeCancelledAndLosesNothingToACable) {
  plugIn();
  lay({kRed});
  DeskWindow window = open();
  window.click(IDC_SCAN);
  lay({}, 2550, 3300);
  auto beginScan = [&] {
    // Counted before the click, which does not wait, so that a quick start is not missed.
    const size_t before = countTold("start of a scan");
    window.clickNow(IDC_SCAN);
    desk_.until([&] { return countTold("start of a scan") > before; });
  };
  beginScan();
  device_->halt();  // until the person has clicked
  desk_.window("Progress. . . .").clickNow(IDC_PROGRESS_CANCEL);
  device_->goOn();
  EXPECT_EQ(answer(), "SCANCORE_SCAN_STOPPED");
  device_->waitForOutput("scanner: cancelled\n");
  EXPECT_TRUE(window.isEnabled(IDC_SCAN));
  EXPECT_EQ(colourAt(window, 162, 486), kRedOnCanvas);

  beginScan();
  device_->order("unplug");
  EXPECT_EQ(answer(), "SCANCORE_POWER_OFF");
  EXPECT_EQ(colourAt(window, 162, 486), kRedOnCanvas);

  device_->order("plug");
  lay({kRed});
  window.click(IDC_SCAN);
  EXPECT_EQ(colourAt(window, 162, 486), kRedOnCanvas);
  device_->order("unplug");
  window.click(IDC_SCAN);
  // CheckScannerStatus fails before scan() is reached, so no message has to be answered.
  EXPECT_EQ(window.text(IDC_STATUS), "OFFLINE");
  EXPECT_EQ(colourAt(window, 162, 486), kRedOnCanvas);
}

// People click twice, and lose their patience.
TEST_F(ScanAndPreview, ForgetsWhatWasClickedMeanwhile) {
  plugIn();
  lay({kRed});
  DeskWindow window = open();
  window.doubleClick(IDC_SCAN);
  EXPECT_EQ(countTold("start of a scan"), 1u);

  lay({kRed}, 2550, 3300);
  window.clickNow(IDC_SCAN);
  desk_.until([&] { return countTold("start of a scan") == 2; });
  device_->halt();  // until they have clicked
  // Both lie in the disabled main window, and their clicks are thrown away before it is enabled;
  // the progress window still takes its own.
  for (int button : {IDC_SCAN, IDC_SCAN_CANCEL}) window.clickNow(button);
  desk_.window("Progress. . . .").clickNow(IDC_PROGRESS_CANCEL);
  device_->goOn();
  EXPECT_EQ(answer(), "SCANCORE_SCAN_STOPPED");
  EXPECT_EQ(countTold("start of a scan"), 2u);
  EXPECT_TRUE(window.hasFocus(IDC_SCAN));
}

}  // namespace
}  // namespace kiv
