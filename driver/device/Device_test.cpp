/*
 * Tests the driver from outside, through its exports and the escapes of a device context, and from
 * inside, through PageSetup and PDEV. The Device fixture gives each test its own settings_ of an
 * office printer, so a test may change them without touching the next. An OfficeContext is made
 * from such settings and compares as a null HDC when the driver refuses them. Most escapes are
 * checked with good input first and then with input or room of the wrong size.
 */
#include <gmock/gmock.h>

#include "driver/device/DeviceInfo.h"
#include "driver/device/Escapes.h"
#include "driver/device/Pdev.h"
#include "driver/settings/Escapes.h"
#include "framework/libraries/OutsideLibrary.h"
#include "tests/kit/OfficeContext.h"

namespace kiv {
namespace {

using testing::ElementsAre;

TEST(Driver, OffersItsFunctionsInTheirOrder) {
  // Has to be installed before OutsideLibrary can find it by its name.
  platform::Computer::own().install("vrkadr5c.dll", "vr__dr5c.dll");
  const OutsideLibrary library("vr__dr5c.dll");
  auto* enable = library.find<BOOL(ULONG, ULONG, DRVENABLEDATA*)>("DrvEnableDriver");
  DRVENABLEDATA driver{};
  // A system older than the driver's interface is refused, and the error code has to say why.
  EXPECT_FALSE(enable(0x1FFFF, sizeof driver, &driver));
  EXPECT_EQ(GetLastError(), ERROR_BAD_DRIVER_LEVEL);
  // One byte too few for a version, a count and a 32-bit pointer.
  EXPECT_FALSE(enable(DDI_DRIVER_VERSION_NT5, 11, &driver));
  ASSERT_TRUE(enable(DDI_DRIVER_VERSION_NT5, sizeof driver, &driver));
  EXPECT_EQ(driver.iDriverVersion, DDI_DRIVER_VERSION_NT5);
  std::vector<ULONG> indexes;
  // The driver hands out a pointer to its table and the number of entries. ElementsAre compares
  // the order too, so a function that is added or moved in the driver has to be changed here as
  // well.
  for (const DRVFN& function : std::span(driver.pdrvfn, driver.c)) indexes.push_back(function.iFunc);
  EXPECT_THAT(indexes, ElementsAre(0, 7, 1, 2, 3, 4, 18, 69, 20, 19, 23, 32, 14, 15, 16, 12, 33, 35, 24, 34,
                                   13, 57, 58, 37, 62));

  auto* query = library.find<BOOL(DWORD, PVOID, DWORD, PDWORD)>("DrvQueryDriverInfo");
  DWORD answer = 0, needed = 0;
  // Three bytes are one short of a DWORD. The call must fail but still report the 4 that it needs.
  EXPECT_FALSE(query(DRVQUERY_USERMODE, &answer, 3, &needed));
  EXPECT_EQ(needed, 4u);
  EXPECT_TRUE(query(DRVQUERY_USERMODE, &answer, 4, &needed));
  EXPECT_EQ(answer, 1u);
}

class Device : public testing::Test {
protected:
  DriverDevMode settings_ = makeOfficePrinter(installOfficeFacts());
};

// Any user can queue a document with settings in it.
TEST_F(Device, RefusesSettingsThatNoPageCanHave) {
  // Each entry damages a single value, so a refusal can be traced to one check. 0x8000 dots, for
  // example, is just one more than the 0x7FFF that PageSetup::from allows.
  const std::pair<const char*, void (*)(DriverDevMode&)> kFaults[] = {
      {"another driver's", [](DriverDevMode& settings) { settings.secondMark = 0; }},
      {"no width", [](DriverDevMode& settings) { settings.geometry.width = 0; }},
      {"ten metres", [](DriverDevMode& settings) { settings.geometry.length = 0x8000; }},
      {"a list too long", [](DriverDevMode& settings) { settings.qualities.count = 11; }},
      {"an odd resolution", [](DriverDevMode& settings) { settings.renderResolutions.values[0] = 150; }},
  };
  for (const auto& [what, damage] : kFaults) {
    DriverDevMode damaged = settings_;
    damage(damaged);
    EXPECT_EQ(OfficeContext(damaged), HDC{}) << what;
    EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER) << what;
  }
  // The undamaged settings must work, or the refusals above would prove nothing.
  EXPECT_NE(OfficeContext(settings_), HDC{});
}

TEST_F(Device, TellsProgramsTheSizeOfItsPage) {
  // Sizes are in whole millimetres. Turning the letter page swaps its sides, from 203 by 265 to
  // 265 by 203.
  constexpr struct {
    int paper, orientation, resolution, mirror;
    ULONG width, height;
  } kCases[] = {{DMPAPER_LETTER, 1, 600, 0, 203, 265},
                {DMPAPER_LETTER, 2, 600, 1, 265, 203},
                {DMPAPER_A4, 1, 600, 0, 203, 283},
                {20, 2, 300, 1, 227, 100}};
  for (const auto& test : kCases) {
    // Orientation and mirroring are set first, because ComputePageGeometry is given the settings
    // as well.
    settings_.general.dmOrientation = static_cast<SHORT>(test.orientation);
    settings_.preferences.dmMirror = test.mirror;
    settings_.geometry =
        ComputePageGeometry(Paper::get(test.paper), settings_, test.orientation, test.resolution);
    PageSetup setup = PageSetup::from(settings_.general).value();
    // PageSetup::from takes the resolution from the settings' own list, not from the geometry. The
    // last case is computed for 300 dots an inch; read as 600, its page would come out half as
    // large.
    setup.resolution = test.resolution;
    const GDIINFO info = describeDevice(setup);
    EXPECT_EQ(info.ulHorzSize, test.width) << test.paper;
    EXPECT_EQ(info.ulVertSize, test.height) << test.paper;
  }
}

TEST_F(Device, NamesTheDatatypeOfItsDocuments) {
  // PageSetup::from turns both the 0x8000 flag and kRendering into kRaw, in line with the RAW
  // expected for them. Source 556 gives RAW although its path is kJournal, and the two paths of
  // others leave the name empty.
  const struct {
    const char* what;
    BYTE path;
    SHORT paper, source;
    std::u16string datatype;
    bool isJournal;
  } kCases[] = {
      {"journal", DriverDevMode::kJournal, DMPAPER_LETTER, 1, u"QEMF", true},
      {"one page for the engine", DriverDevMode::kJournal, SHORT(0x8000 | DMPAPER_LETTER), 1, u"RAW", false},
      {"from the scanner", DriverDevMode::kJournal, DMPAPER_LETTER, 556, u"RAW", false},
      {"played", DriverDevMode::kRendering, DMPAPER_LETTER, 1, u"RAW", false},
      {"another's", DriverDevMode::kMetafile, DMPAPER_LETTER, 1, u"", false},
      {"another's, too", DriverDevMode::kOtherPrintProcessor, DMPAPER_LETTER, 1, u"", false},
  };
  for (const auto& test : kCases) {
    DriverDevMode settings = settings_;
    settings.printPath = test.path;
    settings.general.dmPaperSize = test.paper;
    settings.general.dmDefaultSource = test.source;
    const auto device = PDEV::make(&settings.general, nullptr, OfficeContext::printerHandle());
    EXPECT_EQ(device->chooseDatatype(), test.datatype) << test.what;
    EXPECT_EQ(device->document->isJournal(), test.isJournal) << test.what;
  }
  const auto device = PDEV::make(&settings_.general, nullptr, OfficeContext::printerHandle());
  // The escape changes only the name of the datatype; what is written remains a journal.
  EXPECT_EQ(answerEscape(*device, {WRITEQEMFTOFILE, {}, {}}), 1u);
  EXPECT_EQ(device->chooseDatatype(), u"RAW") << "stored like any other printer's data";
  EXPECT_TRUE(device->document->isJournal());
}

TEST_F(Device, KnowsOtherEscapesWhileItWritesAJournal) {
  // Escape codes sorted by the kind of context that supports them: both, only one that writes a
  // journal, or only one that draws.
  const std::vector<DWORD> both = {17,     19,     0x3FFA, 0x3FFD,     0x3FFE,     0x3FFF,     0x4000,
                                   0x4003, 0x4004, 0x4005, 0x7FFFFFEC, 0x7FFFFFF9, 0x7FFFFFFA, 0x7FFFFFFB};
  const std::vector<DWORD> journal = {0x4001, 0x4002, 0x7FFFFFF7, 0x7FFFFFF8};
  const std::vector<DWORD> rendering = {8, 0x4006, 0x7FFFFFF5, 0x7FFFFFFD, 0x7FFFFFFE, 0x7FFFFFFF};
  // Made before the print path changes, so that the two contexts differ in nothing else.
  OfficeContext writing(settings_);
  settings_.printPath = DriverDevMode::kRendering;
  OfficeContext drawing(settings_);
  auto expect = [&](const std::vector<DWORD>& codes, int whileWriting, int whileDrawing) {
    for (DWORD code : codes) {
      EXPECT_EQ(writing.escape(QUERYESCSUPPORT, code), whileWriting) << std::hex << code;
      EXPECT_EQ(drawing.escape(QUERYESCSUPPORT, code), whileDrawing) << std::hex << code;
    }
  };
  expect(both, 1, 1);
  expect(journal, 1, 0);
  expect(rendering, 0, 1);
  // Codes that neither context supports, so that a driver which says yes to everything fails.
  expect({0x7FFFFFFC, 0x7FFFFFF0, 0x7FFFFFED, 0x7FFFFFEE}, 0, 0);
}

TEST_F(Device, TakesAsManyCopiesAsAPrinterCan) {
  OfficeContext context(settings_);
  DWORD copies = 0;
  // Only the upper end is limited: 150 becomes 99, while 0 and -1 come back as they are, the
  // latter as the largest DWORD.
  for (const auto& [wish, answer] :
       std::vector<std::pair<SHORT, DWORD>>{{150, 99}, {3, 3}, {0, 0}, {-1, DWORD(-1)}}) {
    EXPECT_EQ(context.escape(SETCOPYCOUNT, wish, &copies), 1);
    EXPECT_EQ(copies, answer);
  }
  // The count is read as a SHORT of two bytes, so a single byte is refused with -1.
  EXPECT_EQ(context.escape(SETCOPYCOUNT, BYTE{5}, &copies), -1) << "half a number";
}

// Print processors put documents with different settings on one sheet.
TEST_F(Device, AnswersForOtherDocumentsSettings) {
  OfficeContext context(settings_);
  // The escapes expect a DWORD ahead of the settings. The input has 7 there and the answer 9, so
  // it would show if the driver wrote over it.
  struct Two {
    DWORD lead;
    DriverDevMode first, second;
  } two = {7, settings_, settings_};
  struct One {
    DWORD lead;
    DriverDevMode settings;
  } one = {7, settings_}, answer = {9, {}};
  DWORD isSame = 0;
  EXPECT_EQ(context.escape(EDF_DEVMODE_COMPATIBLE, two, &isSame), 1);
  EXPECT_EQ(isSame, 1u);
  // A difference of one unit in a single preference is enough to make two documents incompatible.
  two.second.preferences.dmCustomPaperWidth += 1;
  EXPECT_EQ(context.escape(EDF_DEVMODE_COMPATIBLE, two, &isSame), 1);
  EXPECT_EQ(isSame, 0u);
  // The input holds one set of settings where two are needed.
  EXPECT_EQ(context.escape(EDF_DEVMODE_COMPATIBLE, one, &isSame), -1);

  // The larger mode wins, except that a 3 beside a 0 becomes 2; 3 remains only when both have it.
  constexpr struct {
    LONG first, second, merged;
  } kColours[] = {{0, 3, 2}, {0, 1, 1}, {1, 0, 1}, {3, 0, 2}, {1, 2, 2}, {3, 3, 3}};
  // One side is monochrome, yet the merged settings must say colour: PageSetup::from would
  // otherwise set the colour mode to 0 and lose what was merged.
  two.first.general.dmColor = DMCOLOR_MONOCHROME;
  two.second.general.dmColor = DMCOLOR_COLOR;
  for (const auto& test : kColours) {
    two.first.preferences.dmColorMode = test.first;
    two.second.preferences.dmColorMode = test.second;
    EXPECT_EQ(context.escape(EDF_DEVMODES_MERGE, two, &answer), 1);
    EXPECT_EQ(answer.settings.preferences.dmColorMode, test.merged) << test.first << test.second;
    EXPECT_EQ(answer.settings.general.dmColor, DMCOLOR_COLOR);
  }
  EXPECT_EQ(answer.lead, 9u) << "not the driver's";

  one.settings.general.dmOrientation = DMORIENT_LANDSCAPE;
  one.settings.geometry = {6600, 5100, 6260, 4799, 40, 150, 40, 0, 0, 0, 4371};
  EXPECT_EQ(context.escape(EDF_SEPARATOR_DEVMODE, one, &answer), 1);
  // The page is turned upright, so paper and printable area swap their sides. The new left margin
  // is what remains across the paper: 5100 - 4799 - 150 = 151.
  const PageGeometry& page = answer.settings.geometry;
  EXPECT_THAT((std::vector{page.paperWidth, page.paperLength, page.width, page.length, page.left, page.top}),
              ElementsAre(5100, 6600, 4799, 6260, 151, 40));
  EXPECT_EQ(answer.settings.general.dmOrientation, DMORIENT_PORTRAIT);
  // The DWORD is too small for the answer, which gives 0 and not the -1 that input of the wrong
  // size gets.
  EXPECT_EQ(context.escape(EDF_SEPARATOR_DEVMODE, one, &isSame), 0) << "no room";

  LONG attributes[8];
  EXPECT_EQ(context.escape(EDF_GET_PHYS_ATTRIB, settings_, &attributes), 1);
  // The fifth and sixth values are the far edges of the printable area, measured from the corner
  // of the paper: 150 + 4799 = 4949 and 40 + 6260 = 6300.
  EXPECT_THAT(attributes, ElementsAre(5100, 6600, 150, 40, 4949, 6300, 1, 600));
}

}  // namespace
}  // namespace kiv
