/*
 * Drives the library through its exported functions, as a program would, and checks scans,
 * previews, saved and mailed pictures and error codes. LoadedScanCore owns the library and its
 * four objects, and ScanCoreStory adds short helpers for settings, scans and pixels. A test plugs
 * the scanner in, sets the scan and then looks at the result code and at image_. The first test
 * needs no object: it pins down places in virtual function tables.
 */
#include <bit>
#include <cmath>

#include "platform/computer/FullDisk.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "tests/kit/ScanStory.h"
#include "ui/scan/ScanCore.h"
#include "ui/scan/ScanResults.h"
#include "ui/scan/image/Image.h"

namespace kiv {
namespace {

using testing::ElementsAre;

/// The place of a virtual function in its object's table.
template <class Function>
ptrdiff_t placeOf(Function function) {
  // A pointer to a virtual member function holds, in its first word, the byte offset in the table
  // plus one. With pointers of 8 bytes, 25 gives (25 - 1) / 8 = place 3.
  return (std::bit_cast<std::array<ptrdiff_t, 2>>(function)[0] - 1) / static_cast<ptrdiff_t>(sizeof(void*));
}

// Programs built elsewhere call by place, so a virtual function put in before one of these breaks
// them.
TEST(ScanCorePlaces, AreWhereOtherCompilersLookForThem) {
  EXPECT_EQ(placeOf(&ScanInfo::setScanType), 3);
  EXPECT_EQ(placeOf(&ScanInfo::setContent), 30);
  EXPECT_EQ(placeOf(&ScanInfo::setArea), 12);
  EXPECT_EQ(placeOf(&ImgInfo::setColourMode), 4);
  EXPECT_EQ(placeOf(&ImgInfo::setHueAngle), 24);
  EXPECT_EQ(placeOf(&ImgInfo::setProgress), 34);
  EXPECT_EQ(placeOf(&SCSendInfo::setDestination), 1);
  EXPECT_EQ(placeOf(&SCSendInfo::setApplicationKind), 39);
  EXPECT_EQ(placeOf(&ScanCore::cancel), 7);
  EXPECT_EQ(placeOf(&ScanCore::getDevices), 21);
}

/// The library with one object of each class, as any program has it.
class LoadedScanCore {
public:
  ~LoadedScanCore() {
    take<void(ScanCore*)>("DestroyScanCoreInstance")(core_);
    take<void(ScanInfo*)>("DestroyScanInfoInstance")(scan_);
    take<void(ImgInfo*)>("DestroyImgInfoInstance")(processing_);
    take<void(SCSendInfo*)>("DestroySCSendInfoInstance")(sending_);
    FreeLibrary(library_);
  }

  /// Sends that picture, or a new one.
  int acquire(SCSendInfo::Destination destination, Image image = {}) {
    sending_->setDestination(destination);
    return core_->acquire(image.address(), scan_, processing_, sending_);
  }

private:
  template <class Function>
  Function* take(const char* name) const {
    return reinterpret_cast<Function*>(GetProcAddress(library_, name));
  }

  // Must stay the first member: the four below are initialised after it and look up their makers
  // in it.
  const HMODULE library_ = LoadLibraryA("vr__scw.dll");

protected:
  ScanCore* const core_ = take<ScanCore*()>("CreateScanCoreInstance")();
  ScanInfo* const scan_ = take<ScanInfo*()>("CreateScanInfoInstance")();
  ImgInfo* const processing_ = take<ImgInfo*()>("CreateImgInfoInstance")();
  SCSendInfo* const sending_ = take<SCSendInfo*()>("CreateSCSendInfoInstance")();
};

class ScanCoreStory : public ScanStory, protected LoadedScanCore {
protected:
  void setScan(int dpi, ScanInfo::ColourMode mode, ScanInfo::Area area = {0, 0, 8.5, 11}) {
    const int32_t resolution = dpi, colours = mode;
    scan_->setResolution(&resolution, &resolution);
    scan_->setColourMode(&colours);
    scan_->setArea(area.x, area.y, area.width, area.height);
  }
  int scan() {
    // Emptied first, so that no picture of an earlier scan can pass for one of this scan.
    image_.reset();
    return core_->scan(image_.address(), scan_, 0, 1);
  }
  /// "C82800", red first.
  static std::string colourAt(const Image& image, int x, int y) {
    const RGBQUAD pixel = ImageView(image).pixel(x, y);
    char text[7];
    std::snprintf(text, sizeof text, "%02X%02X%02X", pixel.rgbRed, pixel.rgbGreen, pixel.rgbBlue);
    return text;
  }

  Image image_;
};

TEST_F(ScanCoreStory, ScansAnyPartInAnyResolutionAndColour) {
  plugIn();
  lay({kRed});
  setScan(100, ScanInfo::kColour);
  ASSERT_EQ(scan(), 0);
  EXPECT_EQ(ImageView(image_).width(), 850);
  EXPECT_EQ(ImageView(image_).height(), 1100);
  EXPECT_EQ(ImageView(image_).header().biXPelsPerMeter, 3937);
  // The red patch reaches from 2 to 4 inches across and from 8 to 10 down, at 100 dpi columns 200
  // to 399 and rows 800 to 999.
  EXPECT_EQ(colourAt(image_, 200, 800), "C82800");
  EXPECT_EQ(colourAt(image_, 399, 999), "C82800");
  EXPECT_EQ(colourAt(image_, 199, 800), "FFFFFF");
  EXPECT_EQ(colourAt(image_, 400, 999), "FFFFFF");

  setScan(200, ScanInfo::kGrey, {2.5, 9, 10, 3});  // beyond the glass it is white
  ASSERT_EQ(scan(), 0);
  EXPECT_EQ(ImageView(image_).width(), 2000);
  // Column 299 is 2.5 + 299 / 200 = 3.995 inches from the left, just inside the patch. Red 200 and
  // green 40, weighted 0.299 and 0.587, make 83, or 0x53.
  EXPECT_EQ(colourAt(image_, 299, 199), "535353");
  EXPECT_EQ(colourAt(image_, 300, 199), "FFFFFF");
  EXPECT_EQ(colourAt(image_, 1999, 599), "FFFFFF");

  setScan(75, ScanInfo::kBlackAndWhite);
  ASSERT_EQ(scan(), 0);
  EXPECT_EQ(colourAt(image_, 150, 600), "000000");
  EXPECT_EQ(colourAt(image_, 149, 600), "FFFFFF");

  // A place that is not a number still gives a white picture of one inch, whose last pixel at 75
  // dpi is 74.
  setScan(75, ScanInfo::kColour, {NAN, NAN, 1, 1});
  ASSERT_EQ(scan(), 0);
  EXPECT_EQ(colourAt(image_, 74, 74), "FFFFFF");

  setScan(0, ScanInfo::kColour);
  EXPECT_EQ(scan(), SCANCORE_INVALID_ARGUMENT_PASSED);
  // 8.5 by 11 inches would be 163200 by 211200 pixels, about 103 GB at three bytes each.
  setScan(19200, ScanInfo::kColour);
  EXPECT_EQ(scan(), SCANCORE_NOTENOUGHMEMORY);
  EXPECT_FALSE(image_);
}

TEST_F(ScanCoreStory, ScansThePicturesOfOtherDevicesAndRefusesHalfOnes) {
  plugIn();
  setScan(75, ScanInfo::kGrey);
  ASSERT_EQ(scan(), 0);  // the device's own test picture
  EXPECT_EQ(colourAt(image_, 0, 0), "000000");
  EXPECT_EQ(colourAt(image_, 636, 824), "FCFCFC");

  const std::string head = "P5 # from a camera\n4 2 255\n";
  auto layBytes = [&](const std::string& bytes) {
    std::ofstream(computer().file("C:\\page.pgm"), std::ios::binary) << bytes;
    device_->order("scan C:\\page.pgm");
  };
  // Four by two samples need exactly eight bytes; seven or nine are refused below. The d, 0x64,
  // ends the upper row and so shows in the upper right corner.
  layBytes(head + "abcdefgh");
  ASSERT_EQ(scan(), 0);
  EXPECT_EQ(colourAt(image_, 636, 0), "646464");
  for (std::string bytes : {"abcdefg", "abcdefghi"}) {
    layBytes(head + bytes);
    EXPECT_EQ(scan(), SCANCORE_DIB_ERROR) << bytes;
  }
}

TEST_F(ScanCoreStory, PreviewsBandByBand) {
  plugIn();
  lay({kRed});
  setScan(75, ScanInfo::kColour);
  // The second round shows that the call after a last band begins a new preview.
  for (int round = 0; round < 2; ++round) {
    std::vector<int> heights;
    int32_t more = 1;
    while (more) {
      Image band;
      ASSERT_EQ(core_->getPreviewBand(band.address(), &more, 19, scan_), 0);
      if (band) heights.push_back(ImageView(band).height());
      // The seventh band begins at row 600, 8 inches down, where the red patch does.
      if (heights.size() == 7) {
        EXPECT_EQ(colourAt(band, 150, 0), "C82800");
      }
    }
    EXPECT_THAT(heights, ElementsAre(100, 100, 100, 100, 100, 100, 100, 100, 25));
  }
}

TEST_F(ScanCoreStory, KeepsAPictureUntilThereIsAWholeNewOne) {
  const char kPath[] = "C:\\one.bmp";
  plugIn();
  sending_->setFileName(kPath);
  ASSERT_EQ(acquire(SCSendInfo::kFile), 0);
  const std::string before = computer().read(kPath);
  lay({kRed});
  {
    // The limit is one byte below the size of the picture and ends with this block, so that the
    // last attempt finds room again.
    const platform::FullDisk disk(GetCurrentProcessId(), before.size() - 1);
    EXPECT_EQ(acquire(SCSendInfo::kFile), SCANCORE_ERROR_SENDINGTOFILE);
  }
  EXPECT_TRUE(computer().read(kPath) == before);
  EXPECT_FALSE(std::filesystem::exists(computer().file(kPath + std::string(".new"))));
  EXPECT_EQ(acquire(SCSendInfo::kFile), 0);
  EXPECT_FALSE(computer().read(kPath) == before);
}

TEST_PROGRAM(sender) {
  LoadedScanCore core;
  // Only after the library is loaded, so that the folder must follow the account at the time of
  // sending.
  becomeOrdinaryUser();
  return static_cast<uint32_t>(core.acquire(SCSendInfo::kEmail, Image::make(20, 10, 24)));
}

TEST_F(ScanCoreStory, SendsForEachAccountThatComes) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  ASSERT_EQ(acquire(SCSendInfo::kEmail, Image::make(40, 30, 24)), 0);
  EXPECT_EQ(computer().start("sender").wait(), 0u);
  // 54 bytes of headers, then rows of 40 * 3 = 120 bytes, which need no padding to a multiple of
  // four.
  EXPECT_EQ(computer().read("C:\\scan\\email.bmp").size(), 54u + 120 * 30);
  EXPECT_EQ(computer().read("C:\\Documents and Settings\\nobody\\scan\\email.bmp").size(), 54u + 60 * 10);
}

TEST_F(ScanCoreStory, SaysWhyThereIsNoScan) {
  int32_t count = -1;
  EXPECT_EQ(core_->getDevices(scan_, nullptr, &count), 0);
  EXPECT_EQ(scan(), SCANCORE_POWER_OFF);

  plugIn();
  ScanDeviceRecord record{};
  core_->getDevices(scan_, nullptr, &count);
  EXPECT_EQ(count, 1);
  core_->getDevices(scan_, &record, &count);
  EXPECT_STREQ(record.name, "Scanner USB001");
  ScannerStatus status{};
  EXPECT_EQ(core_->getStatus(&status, 0)->flags, 0x41u);

  lay({}, 2550, 3300);  // large enough for what happens in the middle of it
  // A callback is a plain function pointer, so its lambda cannot capture and reaches these through
  // statics.
  static platform::Program* device;
  static ScanCore* core;
  device = &*device_;
  core = core_;
  scan_->setProgress([](int percent, int) { return percent > 20 ? kCancelScan : 0; });
  EXPECT_EQ(scan(), SCANCORE_SCAN_STOPPED);
  device_->waitForOutput("scanner: cancelled\n");
  scan_->setProgress([](int percent, int) { return percent > 20 ? core->cancel() : 0; });
  EXPECT_EQ(scan(), SCANCORE_SCAN_STOPPED);
  scan_->setProgress([](int percent, int) {
    // The exchange leaves null behind, so later reports do not give the order twice.
    if (percent > 20 && device) std::exchange(device, nullptr)->order("unplug");
    return 0;
  });
  EXPECT_EQ(scan(), SCANCORE_POWER_OFF);
  EXPECT_EQ(core_->getStatus(&status, 0)->flags, 0x10u);
}

}  // namespace
}  // namespace kiv
