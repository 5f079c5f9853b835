/*
 * Tests the image processing page through the program's window, from adding steps to the colours
 * that end up on the canvas. The fixture opens the program with a scanner and a red original;
 * scan() also leaves a picture file behind for the tests that load one. Each test then works the
 * controls as a person would and checks the list of steps, the messages or the calls that reached
 * the scan core.
 */
#include "tests/kit/keepPicture.h"
#include "ui/scan/ScanProgramFixture.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::IsSupersetOf;

class ImageProcessing : public ScanProgramFixture {
protected:
  ImageProcessing() {
    // The scanner has to be there before the program opens, because InitInstance gives up when it
    // counts none.
    plugIn();
    lay({kRed});
    window_.emplace(open());
  }
  /// With the current picture in C:\one.bmp.
  DeskWindow& scan() {
    window_->type(IDC_RESOLUTION_X, "100").type(IDC_RESOLUTION_Y, "100").click(IDC_SCAN);
    sendToFile(*window_, "C:\\one.bmp");
    return *window_;
  }
  DeskWindow& turnToPage() { return window_->choose(IDC_TABS, "Image Processing"); }
  void add(const std::string& operation, int field, const std::string& value) {
    window_->choose(IDC_OPERATION, operation).type(field, value).click(IDC_ADD);
  }

  static constexpr int kFileName = 103, kGamma = 1060, kBrightness = 1061, kSaturation = 1179, kInvert = 1207,
                       kSharpness = 1184;
  // Optional because the window can only be opened in the constructor's body, after the scanner is
  // ready.
  std::optional<DeskWindow> window_;
};

TEST_F(ImageProcessing, ChangesThePictureStepByStep) {
  DeskWindow window = scan();
  turnToPage().click(IDC_LOAD_IMAGE);
  desk_.window("Open").type(kFileName, "C:\\one.bmp").key("Enter");
  EXPECT_EQ(colourAt(window, 162, 486), "C82800");
  window.choose(IDC_OPERATION, "Image Invert").click(kInvert).click(IDC_ADD);
  EXPECT_THAT(window.rows(IDC_TASKS), ElementsAre("Invert Image:  TRUE"));
  window.click(IDC_PROCESS);
  // Each channel becomes 255 minus itself: C8 is 200 and gives 55, or 37; 28 gives D7; 00 gives
  // FF.
  EXPECT_EQ(colourAt(window, 162, 486), "37D7FF");
  // The step stays in the list after processing, so a second run inverts the picture back.
  window.click(IDC_PROCESS);
  EXPECT_EQ(colourAt(window, 162, 486), "C82800");

  // Neither turning back nor a file that is no picture may replace the current image. loadImage
  // takes the new one over only after the scan core has loaded it.
  window.click(IDC_LOAD_IMAGE);
  desk_.window("Open").key("Escape");
  EXPECT_EQ(colourAt(window, 162, 486), "C82800");
  std::ofstream(computer().file("C:\\letter.txt")) << "This is no picture";
  window.click(IDC_LOAD_IMAGE);
  desk_.window("Open").type(kFileName, "C:\\letter.txt").key("Enter");
  EXPECT_EQ(answer(), "SCANCORE_DIB_ERROR");
  EXPECT_EQ(colourAt(window, 162, 486), "C82800");
}

TEST_F(ImageProcessing, ChecksValuesAndTakesThemFromTheirFields) {
  DeskWindow window = turnToPage();
  // Lies just above the limit, while 4.0 below is still accepted. A refused value adds no row, and
  // its field gets the focus for another try.
  add("Gamma", kGamma, "4.01");
  EXPECT_EQ(answer(), "Gamma value out of range!\n Please try again.");
  EXPECT_TRUE(window.hasFocus(kGamma));
  EXPECT_TRUE(window.rows(IDC_TASKS).empty());
  add("Gamma", kGamma, "4.0");
  // The row shows -100 for this, while the scan core receives -1000 as typed.
  add("Image Saturation", kSaturation, "-1000");
  add("Brightness", kBrightness, "7");
  // The profile's name says nothing about gamma.
  window.choose(IDC_OPERATION, "ICM Method").type(1077, "Monitor Gamma 2.2.icm").click(IDC_ADD);
  EXPECT_THAT(window.rows(IDC_TASKS),
              ElementsAre("Gamma:  4.0", "Image Saturation:  -100", "Brightness:  7",
                          "ICM Method:  ICM_SCANNERSCREEN", "    Printer Profile:  ",
                          "    Scanner Profile:  ", "    Screen Profile:  Monitor Gamma 2.2.icm"));

  window.click(IDC_PROCESS);
  EXPECT_EQ(answer(), "There is no image to process.  Please perform a scan or load an image.");
  EXPECT_EQ(answer(), "hi");
  std::vector<std::string> calls = getCalls();
  // Keeps only the calls to the image settings. They are expected although no picture was ever
  // loaded.
  std::erase_if(calls, [](auto& call) { return !call.starts_with("ImgInfo"); });
  EXPECT_THAT(calls, ElementsAre("ImgInfo 34 function", "ImgInfo 10 4", "ImgInfo 26 -1000", "ImgInfo 12 7"));
}

TEST_F(ImageProcessing, OrdersTheSteps) {
  DeskWindow window = turnToPage();
  // Moving is refused for three reasons, each with its own message: the list is empty, nothing is
  // selected, or the row is already at that end.
  window.click(IDC_DOWN);
  EXPECT_EQ(answer(),
            "You must add something to be moved before you can move it.\nPlease add a processing task and "
            "try again.");
  add("Sharpness", kSharpness, "1");
  add("Brightness", kBrightness, "2");
  window.click(IDC_UP);
  EXPECT_EQ(answer(), "You must select a process to move first.\nPlease try again.");
  window.choose(IDC_TASKS, "Brightness:  2").click(IDC_DOWN);
  EXPECT_EQ(answer(), "This item is the bottom of the list.\nPlease select another item to move down.");
  window.click(IDC_UP);
  EXPECT_THAT(window.rows(IDC_TASKS), ElementsAre("Brightness:  2", "Sharpness:  1"));
  // The selection has to travel with the row, so that the next click moves the same step and here
  // meets the top of the list.
  EXPECT_EQ(window.chosen(IDC_TASKS), "Brightness:  2");
  window.click(IDC_UP);
  EXPECT_EQ(answer(), "This item is the top of the list.\nPlease select another item to move up.");
}

// A second step of the same kind gets its own row and does not replace the first.
TEST_F(ImageProcessing, TakesAnOperationTwice) {
  DeskWindow window = turnToPage();
  add("Brightness", kBrightness, "2");
  add("Brightness", kBrightness, "3");
  EXPECT_THAT(window.rows(IDC_TASKS), ElementsAre("Brightness:  2", "Brightness:  3"));
}

TEST_F(ImageProcessing, ShowsTheControlsOfEachOperationTidily) {
  DeskWindow window = turnToPage();
  const platform::Area add = window.area(IDC_ADD);
  // One pixel at the corner of the Add button serves as a probe. If it changes after another
  // operation is chosen, the tab control has been painted over the page.
  const std::string edge = window.colour(add.x, add.y);
  for (const std::string& operation : window.rows(IDC_OPERATION)) {
    window.choose(IDC_OPERATION, operation);
    EXPECT_EQ(window.flaws(), "") << operation;
    EXPECT_EQ(window.colour(add.x, add.y), edge) << "the tabs have painted over their pages";
    // Pictures are kept of three operations, named by their first three letters, as in
    // Tultest-130-Des.
    if (operation == "Descreen" || operation == "ICM Method" || operation == "Resize")
      keepPicture(window, "Tultest-130-" + operation.substr(0, 3));
  }
}

}  // namespace
}  // namespace kiv
