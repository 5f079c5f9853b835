/*
 * Checks the driver's settings record against fixed numbers: its bytes, the stored values of the
 * preferences, the page's measures, and what merging and validating make of programs' wishes. Each
 * fixture test starts with a new record built from installed facts, and several then merge into it
 * more than once, so later expectations rest on earlier merges. The country is read from the
 * current user's registry settings, which the fixture holds a key for and one test changes.
 */
#include "driver/settings/DevModeOperations.h"

#include <gmock/gmock.h>

#include <array>
#include <cstring>

#include "platform/computer/Bytes.h"
#include "tests/kit/OfficePrinter.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

/// A new printer in an American office.
class DevMode : public testing::Test {
protected:
  /// A program's wishes, without anything of this driver's.
  static DEVMODEW wish(DWORD fields) {
    // The version and the size are those of this driver's records, but dmDriverExtra stays 0. So
    // IsDriverDevMode refuses it, and a merge reads nothing but the general part.
    DEVMODEW wish{};
    wish.dmSpecVersion = 0x401;
    wish.dmSize = sizeof wish;
    wish.dmFields = fields;
    return wish;
  }
  PageGeometry geometry(int code, int orientation, int resolution, int mirror = 0) {
    // The number goes into the record as well as to Paper::get, because ComputePageGeometry
    // recognizes banners by the record.
    record_.general.dmPaperSize = static_cast<SHORT>(code);
    record_.preferences.dmMirror = mirror;
    return ComputePageGeometry(Paper::get(code), record_, orientation, resolution);
  }

  // Members are made in the order in which they stand: the key is there before the facts, and the
  // facts before the record that is built from them.
  TestKey user_{"Control Panel\\International", HKEY_CURRENT_USER};
  const ProductFacts facts_ = installOfficeFacts();
  DriverDevMode record_ = makeOfficePrinter(facts_);
};

// Stored printers and journals have this layout. All that is not named here is 0.
TEST_F(DevMode, IsTheSameForAllPartsOfTheDriver) {
  // Each row has the offset in the record and the bytes from there on, in hexadecimal.
  constexpr std::pair<size_t, const char*> kBytes[] = {
      {0, "4F 00 66 00 66 00 69 00 63 00 65"},
      {64,
       "01 04 E7 A4 DC 00 C8 05 0F 9F 00 02 01 00 01 00 EA 0A 6F 08 00 00 01 00 01 00 58 02 02 00 01 00 00 "
       "00 01 00 01"},
      {196, "01 01 00 00 01"},
      {480,
       "01 00 00 00 01 00 00 00 01 00 00 00 E4 0C 00 00 F6 09 00 00 01 00 00 00 01 00 00 00 01 00 00 00 9D "
       "FF FF FF 02 00 00 00 01 00 00 00 01"},
      {532, "01 01 00 00 02 00 00 00 03 00 00 00 05"},
      {556, "01 00 00 00 01 01 00 00 01 01"},
      {584, "01 00 00 00 01"},
      {596, "02 00 00 00 02"},
      {740, "02 00 00 00 01 00 00 00 08"},
      {812, "01 00 00 00 E7 A4 97 BC 56 6F 72 6E 20 58 31 30 30 20 53 65 72 69 65 73"},
      {852,
       "38 01 00 00 E7 A4 97 BC 9D FF 58 02 EC 13 00 00 C8 19 00 00 BF 12 00 00 74 18 00 00 96 00 00 00 28 "
       "00 00 00 2C 01"},
      {904, "13 11"},
      {911, "04 00 00 00 08 00 00 00 04 FF FF"},
      {928,
       "11 00 63 00 01 00 01 00 64 00 01 00 01 00 01 00 01 00 00 00 B5 04 01 00 76 72 5F 5F 63 6E 74 2E 69 "
       "6E 69"},
      {1212, "53 6F 66 74 77 61 72 65 5C 56 6F 72 6E 49 6E 6B 4A 65 74"},
      {1472, "01 00 00 00 01 00 03 00 01 00 02 00 07"},
      {1500, "01 00 00 00 01 00 02 00 01 00 02"},
      {1528, "01 00 00 00 01 00 01 00 01"},
      {1556, "01 00 00 00 9D FF 05 00 9D FF FF FF FE FF FD FF FC FF"},
      {1584, "01 00 00 00 58 02 05 00 58 02 2C 01 58 02 B0 04 B0 04"},
      {1612, "01 00 00 00 58 02 05 00 58 02 2C 01 58 02 B0 04 60 09"},
      {1640, "01"},
      {1646, "05"},
      {1668, "01 00 00 00 02 00 05 00 02 00 01 00 02 00 04 00 05"},
      {1696, "E7 A4 97 BC"},
  };
  // As long as the whole record and filled with zeros, so a byte that is set but not listed fails
  // too.
  std::string expected(sizeof record_, '\0');
  for (const auto& [offset, bytes] : kBytes) {
    const std::string text = platform::bytesOf(bytes);
    // Takes out as many bytes as it puts in, so that later offsets stay right. A row must not
    // reach past the record's end.
    expected.replace(offset, text.size(), text);
  }
  for (size_t i = 0; i < expected.size(); ++i)
    EXPECT_EQ(reinterpret_cast<const char*>(&record_)[i], expected[i]) << "byte " << i;
}

// Stored printers, saved settings and programs have these numbers.
TEST(LCDEVMODE, KeepsItsValues) {
  using Settings = LCDEVMODE;
  // The numbers are written out once more, so renumbering a constant fails here before it can give
  // stored settings another meaning.
  constexpr struct {
    int value, stored;
  } kValues[] = {{Settings::kLastPageFirst, 1},
                 {Settings::kFirstPageFirst, 2},
                 {Settings::kInches, 1},
                 {Settings::kMillimetres, 2},
                 {Settings::kFirstTray, 1},
                 {Settings::kSecondTray, 2},
                 {Settings::kByHand, 4},
                 {Settings::kAnyTray, 7},
                 {Settings::kAutomatic, -99},
                 {Settings::kDraft, -1},
                 {Settings::kNormalQuality, -2},
                 {Settings::kBetter, -3},
                 {Settings::kBest, -4},
                 {Settings::kPlainPaper, 1},
                 {Settings::kTransparency, 2},
                 {Settings::kGlossyPaper, 3},
                 {Settings::kDetectedPaper, 257},
                 {Settings::kIronOnPaper, 258},
                 {Settings::kEnvelopeMedia, 259},
                 {Settings::kBannerMedia, 260},
                 {Settings::kCoatedPaper, 261},
                 {Settings::kCardStock, 262},
                 {Settings::kPhotoCard, 263},
                 {Settings::kPhotoPaper, 265},
                 {Settings::kLastPhotoPaper, 268},
                 {Settings::kProgramsPaper, 269},
                 {Settings::kWithoutInstructions, 1},
                 {Settings::kWithInstructions, 2},
                 {Settings::kNaturalColours, 1},
                 {Settings::kVividColours, 2},
                 {Settings::kColoursAsTheyAre, 3},
                 {Settings::kNormalLayout, 0},
                 {Settings::kSeveralPages, 1},
                 {Settings::kBooklet, 2},
                 {Settings::kBanner, 3},
                 {Settings::kPoster, 4},
                 {Settings::kMirrored, 5},
                 {Settings::kBorderless, 7},
                 {Settings::kAccepted, 1},
                 {Settings::kCancelled, 3}};
  for (const auto& [value, stored] : kValues) EXPECT_EQ(value, stored);
}

TEST_F(DevMode, KnowsWhatCanBePrintedOnAPage) {
  // The expected numbers follow the fields of PageGeometry, from the paper's width to the engine's
  // number. The second and third rows differ only in the mirror, which moves the left margin from
  // 40 to 300. The last has resolution 0 and so gets the record's own, which is 600 dots here: 8.5
  // inches are 5100.
  constexpr struct {
    int code, orientation, mirror, resolution;
    std::array<LONG, 11> expected;
  } kPages[] = {
      {1, 1, 0, 600, {5100, 6600, 4799, 6260, 150, 40, 300, 0, 0, 0, 4371}},
      {1, 2, 0, 600, {6600, 5100, 6260, 4799, 40, 150, 40, 0, 0, 0, 4371}},
      {1, 2, 1, 600, {6600, 5100, 6260, 4799, 300, 150, 300, 0, 0, 0, 4371}},
      {9, 1, 0, 600, {4960, 7015, 4800, 6675, 80, 40, 300, 0, 0, 0, 4372}},
      {20, 2, 1, 300, {2850, 1237, 2680, 1177, 150, 40, 150, 0, 1, LONG(kEnvelope), 4387}},
      {kLetterBanner, 2, 1, 1200, {13200, 10200, 13200, 9598, 0, 301, 0, 0, 0, LONG(kBanner), 4382}},
      {kLetterBanner | 0x8000, 1, 0, 0, {5100, 6600, 4799, 6600, 150, 0, 0, 0, 0, LONG(kBanner), 4382}},
  };
  for (const auto& page : kPages) {
    const PageGeometry geometry = this->geometry(page.code, page.orientation, page.resolution, page.mirror);
    // All fields of PageGeometry are four bytes wide and 44 in total, so it can be read as eleven
    // LONGs.
    EXPECT_THAT(std::span(reinterpret_cast<const LONG*>(&geometry), 11), ElementsAreArray(page.expected))
        << page.code;
  }
}

TEST_F(DevMode, TakesFromProgramsWhatThePrinterCanDo) {
  // All bits are set, yet only those count that the record has in its own dmFields.
  DEVMODEW wish = this->wish(~0u);
  wish.dmOrientation = DMORIENT_LANDSCAPE;
  wish.dmPaperSize = DMPAPER_USER;
  wish.dmPaperWidth = 1000;
  wish.dmPaperLength = 1500;
  wish.dmCopies = 150;
  wish.dmDefaultSource = LCDEVMODE::kByHand;
  wish.dmPrintQuality = 1200;
  wish.dmDuplex = DMDUP_VERTICAL;
  // Outside the range from monochrome to colour, so the record keeps its 2.
  wish.dmColor = 7;
  wish.dmMediaType = LCDEVMODE::kDetectedPaper;
  // The 150 copies are cut to 99. The missing tray gives way to the preset one first, and only
  // then is the media judged, which is why detected paper remains.
  MergeDevMode(record_, wish);
  const DEVMODEW& general = record_.general;
  EXPECT_THAT(
      (std::array<int, 4>{general.dmOrientation, general.dmCopies, general.dmDuplex, general.dmColor}),
      ElementsAre(2, 99, 2, 2));
  EXPECT_EQ(general.dmDefaultSource, LCDEVMODE::kFirstTray) << "there is no such tray";
  EXPECT_EQ(general.dmMediaType, DWORD{LCDEVMODE::kDetectedPaper}) << "the upper tray senses it";
  EXPECT_EQ(general.dmPrintQuality, 1200);
  EXPECT_EQ(record_.quality, -3);
  // 1000 * 300 / 254 is 1181.1 and 1500 * 300 / 254 is 1771.7; both are rounded to the nearest.
  EXPECT_EQ(record_.preferences.dmCustomPaperWidth, 1181);
  EXPECT_EQ(record_.preferences.dmCustomPaperLength, 1772);

  // Goes into the same record. Paper 999 is unknown and becomes Letter by the country, 0 copies
  // leave the 99 from before, and the negative quality is looked up by itself instead of as a
  // resolution.
  wish.dmPaperSize = 999;
  wish.dmCopies = 0;
  wish.dmPrintQuality = LCDEVMODE::kNormalQuality;
  wish.dmDefaultSource = LCDEVMODE::kSecondTray;
  MergeDevMode(record_, wish);
  EXPECT_EQ(general.dmPaperSize, DMPAPER_LETTER);
  EXPECT_EQ(general.dmCopies, 99);
  EXPECT_EQ(general.dmPrintQuality, 600);
  EXPECT_EQ(general.dmMediaType, DWORD{LCDEVMODE::kPlainPaper}) << "nothing senses it there";
}

TEST_F(DevMode, KeepsAllPhotoPapers) {
  DEVMODEW wish = this->wish(DM_MEDIATYPE);
  // Runs through all numbers from 265 to 268. One that MediaKind did not know would come back as
  // plain or detected paper.
  for (wish.dmMediaType = LCDEVMODE::kPhotoPaper; wish.dmMediaType <= LCDEVMODE::kLastPhotoPaper;
       ++wish.dmMediaType) {
    MergeDevMode(record_, wish);
    EXPECT_EQ(record_.general.dmMediaType, wish.dmMediaType);
  }
}

TEST_F(DevMode, GivesColourToProgramsThatAskForIt) {
  // Greys are given up only when a program wishes colour while the preferences say monochrome; the
  // other two rows each lack one half of that.
  constexpr struct {
    const char* what;
    SHORT wished;
    LONG usual, grayscale;
  } kCases[] = {{"grey is only the user's habit", DMCOLOR_COLOR, DMCOLOR_MONOCHROME, 0},
                {"black is wanted", DMCOLOR_MONOCHROME, DMCOLOR_MONOCHROME, 1},
                {"colour and grey were chosen together", DMCOLOR_COLOR, DMCOLOR_COLOR, 1}};
  for (const auto& [what, wished, usual, grayscale] : kCases) {
    DEVMODEW wish = this->wish(DM_COLOR);
    wish.dmColor = wished;
    // Set anew for each case, because the merge before may have cleared it.
    record_.preferences.dmGrayscale = 1;
    record_.preferences.dmColor = usual;
    MergeDevMode(record_, wish);
    EXPECT_EQ(record_.preferences.dmGrayscale, grayscale) << what;
    EXPECT_EQ(record_.general.dmColor, wished) << what;
  }
}

// Any program may hand one in that claims to be this driver's.
TEST_F(DevMode, BelievesNobodyWhatThePrinterIs) {
  // A whole copy, with the marks and the model's name, so the merge takes it for one of its own
  // and reads behind the general part.
  DriverDevMode other = record_;
  other.preferences.dmNupPages = 4;
  strcpy(other.usageFile, "..\\..\\x.ini");
  strcpy(other.registryBase, "Software\\Other");
  other.mostCopies = 9999;
  // The general part is the first field of the whole record, and through its address the merge
  // reaches the rest.
  MergeDevMode(record_, other.general);
  EXPECT_EQ(record_.preferences.dmNupPages, 4);
  EXPECT_STREQ(record_.usageFile, "vr__cnt.ini");
  EXPECT_STREQ(record_.registryBase, "Software\\VornInkJet");
  EXPECT_EQ(record_.mostCopies, 99);

  // Another number than the 4 taken before, or a refused record would look the same as an accepted
  // one.
  other.preferences.dmNupPages = 8;
  strcpy(other.modelName, "Vorn X200 Series");
  MergeDevMode(record_, other.general);
  EXPECT_EQ(record_.preferences.dmNupPages, 4) << "another model's";
  strcpy(other.modelName, record_.modelName);
  // The name is right again, so the last mark alone makes the difference.
  other.fourthMark = 0;
  EXPECT_FALSE(IsDriverDevMode(other.general));
  MergeDevMode(record_, other.general);
  EXPECT_EQ(record_.preferences.dmNupPages, 4);
}

TEST_F(DevMode, PrintsAlsoWhenNothingIsKnownAboutThePrinter) {
  DriverDevMode record{};
  // No facts are found there, so the lists are empty and mostCopies is 0. The wish for 3 copies is
  // therefore ignored, and the one for 600 dots ends at the empty list's preset, 0.
  BuildDefaultDevMode(record, ProductFacts("C:\\nowhere\\", "vr__"));
  DEVMODEW wish = this->wish(DM_COPIES | DM_PRINTQUALITY);
  wish.dmCopies = 3;
  wish.dmPrintQuality = 600;
  MergeDevMode(record, wish);
  EXPECT_EQ(record.general.dmCopies, 1);
  EXPECT_EQ(record.general.dmPaperSize, DMPAPER_LETTER);
  EXPECT_EQ(record.general.dmPrintQuality, 0);
}

TEST_F(DevMode, GoesByTheCountry) {
  // Paper and region do not follow from each other: 55 and 52 are both in region 1, but the one
  // uses A4 and the other Letter.
  constexpr struct {
    const char* country;
    int paper, region, units;
  } kCountries[] = {{"1", 1, 1, 1},  {"81", 9, 3, 2}, {"49", 9, 2, 2},
                    {"55", 9, 1, 2}, {"52", 1, 1, 1}, {"", 9, 1, 2}};
  for (const auto& known : kCountries) {
    // Set before the record is built, and still in force when ValidateDevMode asks for the country
    // again.
    user_.set("iCountry", known.country);
    DriverDevMode record{};
    BuildDefaultDevMode(record, facts_);
    EXPECT_EQ(record.preferences.dmRegion, known.region) << known.country;
    EXPECT_EQ(record.preferences.dmCustomPaperUnits, known.units) << known.country;
    EXPECT_EQ(record.isMetric, known.units == LCDEVMODE::kMillimetres) << known.country;
    // No paper has this number, so the country must choose between Letter, 1, and A4, 9.
    record.general.dmPaperSize = 999;
    ValidateDevMode(record);
    EXPECT_EQ(record.general.dmPaperSize, known.paper) << known.country;
  }
}

}  // namespace
}  // namespace kiv
