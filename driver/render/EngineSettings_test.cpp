/*
 * Checks how a page's setup and the printer's recorded values become the list of settings for the
 * print engine, and which inks a page uses. The fixture holds one plain office setup and one set
 * of printer values. One test compares the whole list; two others make a change per case through
 * describeWith, which puts both members back, so cases do not depend on each other. The last test
 * needs no engine page and checks how PrinterValues picks alignments by the cartridges in the
 * registry.
 */
#include "driver/render/EngineSettings.h"

#include <gmock/gmock.h>

#include "tests/kit/OfficePrinter.h"

namespace kiv {

// GoogleMock finds this through the namespace of its argument, so it has to stand in kiv and not
// in the unnamed namespace below. A failed match then reads like "SetInputResolution 0 600".
void PrintTo(const EngineSetting& setting, std::ostream* out) {
  *out << setting.function;
  for (int value : setting.values) *out << ' ' << value;
}

namespace {

using testing::Contains;
using testing::ElementsAreArray;

/// What the program of a journal would play: text and lines in black.
class EnginePages : public testing::Test {
protected:
  static constexpr DWORD kText = 0x10, kColour = 2, kPhoto = 8, kAnything = 0xFFFF;

  static PrinterValues makeValues() {
    TestKey key("Software\\VornInkJet\\IJPrtSettings\\OFN1");
    return PrinterValues(makeOfficePrinter(installOfficeFacts()), nullptr);
  }
  EnginePage describe() {
    PageSetup setup = PageSetup::from(settings_.general).value();
    // The same two steps in the same order as in RenderedDocument::beginEnginePage: describePage
    // reads the setup that the choice has worked on.
    chooseTrayAndMedia(setup, printer_);
    return describePage(setup, printer_);
  }
  /// After one change.
  template <class Change>
  EnginePage describeWith(Change change) {
    const DriverDevMode before = settings_;
    const PrinterValues printer = printer_;
    change();
    EnginePage page = describe();
    settings_ = before;
    printer_ = printer;
    return page;
  }

  // GoogleTest makes a new fixture for each test, so this is too. With just the text bit set, the
  // unchanged page needs black ink alone.
  DriverDevMode settings_ = [] {
    DriverDevMode settings = makeOfficePrinter(installOfficeFacts());
    settings.jobFlags = kText;
    return settings;
  }();
  PrinterValues printer_ = makeValues();
};

TEST_F(EnginePages, TellTheEngineAllInItsOrder) {
  const EnginePage page = describe();
  EXPECT_EQ(page.inks, Inks::kBlack);
  // ElementsAreArray compares place by place, so order and number both count: 2 cartridge entries,
  // 13 alignments and 24 other settings make 39.
  std::vector<EngineSetting> expected = {{"SetInstalledCartridge", {0, 4, 0}},
                                         {"SetInstalledCartridge", {1, 3, 1}}};
  // One entry for each place in PrinterValues::alignments. The order is not ascending: 9 and 11
  // come last.
  for (int item : {1, 3, 4, 5, 6, 7, 12, 13, 14, 15, 16, 9, 11})
    expected.push_back({"SetAlignmentInformation", {item, 0}});
  // The widths fit together: a left margin of 150 and 4799 printable leave 151 of the physical
  // 5100 on the right, the number that the landscape case below expects.
  for (EngineSetting setting : std::initializer_list<EngineSetting>{{"SetInputResolution", {0, 600}},
                                                                    {"SetInputResolution", {1, 600}},
                                                                    {"SetHPERasterFormat", {1}},
                                                                    {"SetOutputPrintQuality", {5}},
                                                                    {"SetHalftoneAlgorithm", {1}},
                                                                    {"SetPageIntent", {2}},
                                                                    {"SetColorPreference", {2}},
                                                                    {"SetPaperTray", {2}},
                                                                    {"SetMediaType", {1}},
                                                                    {"SetPaperCharacteristics", {1}},
                                                                    {"SetLeftMargin", {150}},
                                                                    {"SetTopMargin", {40}},
                                                                    {"SetPrintableWidth", {4799}},
                                                                    {"SetPrintableHeight", {6260}},
                                                                    {"SetPhysicalWidth", {5100}},
                                                                    {"SetGrayscaleOutput", {0}},
                                                                    {"SetEdgeDetection", {0}},
                                                                    {"SetQuickPick", {1}},
                                                                    {"SetEdgeToEdge", {0}},
                                                                    {"SetUseBothTrays", {0}},
                                                                    {"SetImageSharpeningLevel", {11}},
                                                                    {"SetPageCharacteristics", {0}},
                                                                    {"SetPrintMaximumResolution", {0}},
                                                                    {"SetPaperSize", {4371}}})
    expected.push_back(setting);
  EXPECT_THAT(page.settings, ElementsAreArray(expected));
}

TEST_F(EnginePages, UseTheCartridgesThatTheirContentNeeds) {
  // Cartridge 0 is the colour one, and 1 the black one until a case changes it. Content alone does
  // not decide: unknown content stays black with dmGrayscale, while text on glossy paper takes
  // colour too. A photo cartridge without the colour one gives kNone, for which DrvStartDoc
  // refuses the document.
  const struct {
    const char* what;
    std::function<void()> change;
    Inks inks;
  } kCases[] = {
      {"black text", [] {}, Inks::kBlack},
      {"colour", [&] { settings_.jobFlags |= kColour; }, Inks::kBlackAndColour},
      {"nobody knows", [&] { settings_.jobFlags = kAnything; }, Inks::kBlackAndColour},
      {"only grey is wanted", [&] { settings_.jobFlags = kAnything, settings_.preferences.dmGrayscale = 1; },
       Inks::kBlack},
      {"text on glossy paper", [&] { settings_.general.dmMediaType = LCDEVMODE::kGlossyPaper; },
       Inks::kBlackAndColour},
      {"the sensor finds glossy paper", [&] { printer_.media = 2; }, Inks::kBlackAndColour},
      {"photo cartridge", [&] { printer_.cartridges[1] = Cartridge::kPhoto; }, Inks::kPhotoAndColour},
      {"the photo one alone",
       [&] { printer_.cartridges[0] = Cartridge::kNone, printer_.cartridges[1] = Cartridge::kPhoto; },
       Inks::kNone},
      {"no more black", [&] { printer_.completesInColour = true; }, Inks::kColour},
  };
  for (const auto& [what, change, inks] : kCases) EXPECT_EQ(describeWith(change).inks, inks) << what;
}

TEST_F(EnginePages, FollowTheSettings) {
  // Each expected entry differs from that of the unchanged page, so Contains can't succeed unless
  // the change took effect. The engine has numbers of its own: tray 2 becomes 3, and the sensor's
  // 3 becomes media type 4.
  const struct {
    const char* what;
    std::function<void()> change;
    EngineSetting expected;
  } kCases[] = {
      {"landscape: turned, its left edge first",
       [&] {
         // On the turned page the engine's left margin lies along the 5100 side, at its far end:
         // 5100 - 4799 - 150 = 151.
         settings_.general.dmOrientation = DMORIENT_LANDSCAPE;
         settings_.geometry = {6600, 5100, 6260, 4799, 40, 150, 40, 0, 0, 0, 4371};
       },
       {"SetLeftMargin", {151}}},
      {"landscape and mirrored: its right edge first",
       [&] {
         // Mirrored, the top margin is what remains at the far end of the long side: 6600 - 6200 -
         // 300 = 100.
         settings_.general.dmOrientation = DMORIENT_LANDSCAPE;
         settings_.preferences.dmMirror = 1;
         settings_.geometry = {6600, 5100, 6200, 4799, 300, 150, 300, 0, 0, 0, 4371};
       },
       {"SetTopMargin", {100}}},
      {"lower tray",
       [&] { settings_.general.dmDefaultSource = LCDEVMODE::kSecondTray; },
       {"SetPaperTray", {3}}},
      {"the printer has chosen the lower one",
       [&] { settings_.general.dmDefaultSource = LCDEVMODE::kAnyTray, printer_.selectedTray = 2; },
       {"SetPaperTray", {3}}},
      {"the sensor finds transparencies", [&] { printer_.media = 3; }, {"SetMediaType", {4}}},
      {"photo paper that the engine does not know",
       [&] { settings_.general.dmMediaType = LCDEVMODE::kThirdPhotoPaper; },
       {"SetMediaType", {3}}},
      {"another one",
       [&] { settings_.general.dmMediaType = LCDEVMODE::kLastPhotoPaper; },
       {"SetMediaType", {3}}},
      {"best", [&] { settings_.quality = -4; }, {"SetOutputPrintQuality", {4}}},
      {"both sides", [&] { settings_.general.dmDuplex = DMDUP_VERTICAL; }, {"SetQuickPick", {0}}},
      {"photos", [&] { settings_.jobFlags |= kPhoto; }, {"SetPageIntent", {1}}},
      {"photos are mixed otherwise",
       [&] { settings_.preferences.dmHalftoning = 2; },
       {"SetHalftoneAlgorithm", {3}}},
      {"edges", [&] { printer_.detectsEdges = true; }, {"SetEdgeDetection", {1}}},
      {"a copy", [&] { settings_.scannerJob = 24; }, {"SetPageCharacteristics", {1}}},
  };
  for (const auto& [what, change, expected] : kCases)
    EXPECT_THAT(describeWith(change).settings, Contains(expected)) << what;
}

// The cartridge IDs decide which stored value an item gets. Item 1 goes from AlignA (1) to AlignK
// (3) and then to AlignG (2); item 7 goes from AlignE (4) to 0 and then to AlignP (5).
TEST(PrinterValues, AreWhatTheMaintenanceProgramHasWritten) {
  const DriverDevMode settings = makeOfficePrinter(installOfficeFacts());
  TestKey key("Software\\VornInkJet\\IJPrtSettings\\OFN1");
  // Writes four bytes, lowest first, so the number equals the one byte given. '\x81' arrives as
  // 0x81 and is not sign-extended, because the other three bytes are fixed at 0.
  auto set = [&](const char* name, char value) { key.set(name, std::string({value, 0, 0, 0}), REG_DWORD); };
  for (auto [name, value] :
       {std::pair{"AlignA", 1}, {"AlignG", 2}, {"AlignK", 3}, {"AlignE", 4}, {"AlignP", 5}})
    set(name, static_cast<char>(value));
  auto alignment = [&](int item) {
    // Built afresh for each question, because PrinterValues reads the registry only in its
    // constructor.
    const PrinterValues values(settings, nullptr);
    return std::ranges::find(values.alignments, item, &Alignment::item)->value;
  };
  EXPECT_EQ(PrinterValues(settings, nullptr).cartridges[0], Cartridge::kColour) << "the usual ones";
  EXPECT_EQ(alignment(1), 1);
  EXPECT_EQ(alignment(7), 4);
  set("CartID1", '\x81');
  EXPECT_EQ(alignment(1), 3);
  EXPECT_EQ(alignment(7), 0);
  set("CartID2", '\x71');
  EXPECT_EQ(alignment(1), 2);
  EXPECT_EQ(alignment(7), 5);
  // The fixture uses the same OFN1 path, so the values written here are taken out again.
  for (const std::string& name : key.values()) RegDeleteValueA(key, name.c_str());
}

}  // namespace
}  // namespace kiv
