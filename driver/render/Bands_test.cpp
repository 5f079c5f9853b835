/*
 * Checks the division of a page into bands, the places of the bands and the lines that BandLines
 * reads from them. Pages come from an office printer's settings; makeSmall then replaces the
 * area's size, so that the expected lines can be written out by hand. The test of the order is
 * given its bands instead of searching for them, which keeps it apart from the memory search.
 */
#include "driver/render/Bands.h"

#include <gmock/gmock.h>

#include "driver/render/BandLines.h"
#include "tests/kit/OfficePrinter.h"

namespace kiv {
namespace {

using testing::ElementsAre;

PageSetup makeSetup(int orientation = DMORIENT_PORTRAIT, int mirror = 0, int paperSize = DMPAPER_LETTER) {
  DriverDevMode printer = makeOfficePrinter(installOfficeFacts());
  printer.general.dmOrientation = static_cast<SHORT>(orientation);
  printer.general.dmPaperSize = static_cast<SHORT>(paperSize);
  printer.preferences.dmMirror = mirror;
  // Comes after the other settings, because the computation is given the printer as well.
  printer.geometry = ComputePageGeometry(Paper::get(paperSize), printer, orientation, 0);
  return PageSetup::from(printer.general).value();
}

/// A page whose area has that size.
PageSetup makeSmall(SIZE size, int orientation = DMORIENT_PORTRAIT, int mirror = 0, int format = 1) {
  PageSetup setup = makeSetup(orientation, mirror);
  // Replaces what makeSetup has computed; PageArea takes its size from here.
  setup.devMode.geometry.width = size.cx;
  setup.devMode.geometry.length = size.cy;
  setup.outputFormat = format;
  return setup;
}

TEST(Bands, AreAsLargeAsMemoryAllows) {
  // A portrait row takes 14400 bytes. 64 MB less 0x50000 has room for 4637 of the 6260 rows, so
  // two bands are needed, and they share the rows evenly: 3130 each.
  struct {
    const char* what;
    int orientation;
    int64_t memory;
    int lines, count;
  } const kCases[] = {
      {"one row", DMORIENT_PORTRAIT, 14400, 1, 6260},
      {"8 MB", DMORIENT_PORTRAIT, 8388608 - 0x50000, 522, 12},
      {"64 MB", DMORIENT_PORTRAIT, 67108864 - 0x50000, 3130, 2},
      {"all of the page", DMORIENT_PORTRAIT, 268435456 - 0x50000, 6260, 1},
      {"8 MB of columns", DMORIENT_LANDSCAPE, 8388608 - 0x50000, 522, 12},
  };
  for (const auto& [what, orientation, memory, lines, count] : kCases) {
    const PageArea page(makeSetup(orientation));
    // canCreate accepts everything, so memory alone is the limit.
    const auto bands = Bands::find(page, memory, [](SIZE) { return true; });
    ASSERT_TRUE(bands) << what;
    EXPECT_EQ(bands->lines, lines) << what;
    EXPECT_EQ(bands->count, count) << what;
  }
}

TEST(Bands, AreSmallerWhereTheSystemHasNoSuchBitmap) {
  const PageArea page(makeSetup());
  // Memory would hold the whole page in one band, so the refusal above 700 rows is what the search
  // has to close in on.
  const auto bands = Bands::find(page, 256 << 20, [](SIZE size) { return size.cy <= 700; });
  ASSERT_TRUE(bands);
  EXPECT_LE(bands->lines, 700);
  EXPECT_GT(bands->lines, 600) << "it gave up too early";
  // One byte less than a row takes.
  EXPECT_FALSE(Bands::find(page, 14399, [](SIZE) { return true; })) << "not even one row";
  // On its side the page finds no room even with the bytes of a full row, since divide keeps back
  // 12 bytes in each row for the rounding.
  EXPECT_FALSE(Bands::find(PageArea(makeSetup(DMORIENT_LANDSCAPE)), 14400, [](SIZE) { return true; }))
      << "a column needs room beside it";
}

/// Each band's origin, and how many lines it has.
std::vector<std::pair<int, int>> placesOf(const PageSetup& setup) {
  const PageArea page(setup);
  // 1000 lines do not divide by three, so 332 are left for the last band.
  const Bands bands{334, 3};
  std::vector<std::pair<int, int>> places;
  for (int band = 0; band < bands.count; ++band) {
    const POINT origin = bands.origin(page, band);
    // One of the two is 0, so the sum is the place along the direction in which the bands follow
    // each other.
    places.push_back({origin.x + origin.y, bands.linesOf(page, band)});
  }
  return places;
}

TEST(Bands, FollowEachOtherInTheOrderOfTheEngine) {
  constexpr SIZE kArea{1000, 1000};
  EXPECT_THAT(placesOf(makeSmall(kArea)),
              ElementsAre(std::pair(0, 334), std::pair(334, 334), std::pair(668, 332)));
  EXPECT_THAT(placesOf(makeSmall(kArea, DMORIENT_LANDSCAPE)),
              ElementsAre(std::pair(0, 334), std::pair(334, 334), std::pair(668, 332)));
  // Mirrored landscape begins at the right edge, and the narrower band comes to lie at the left
  // one.
  EXPECT_THAT(placesOf(makeSmall(kArea, DMORIENT_LANDSCAPE, 1)),
              ElementsAre(std::pair(666, 334), std::pair(332, 334), std::pair(0, 332)));
}

/// A page of 5 x 3 dots with ink at (1, 0) and (3, 2), in one band. A line is a letter a dot, ' ' for white.
std::vector<std::string> linesOf(const PageSetup& setup) {
  const PageArea page(setup);
  const auto rowSize = static_cast<LONG>(page.rowSize(page.width));
  // White in both depths, with the filling of the rows: five dots take 24 bytes at 24 bits and 4
  // at one.
  std::string bits(static_cast<size_t>(rowSize * page.height), '\xFF');
  SURFOBJ band{};
  band.pvScan0 = bits.data();
  band.lDelta = rowSize;
  for (auto [x, y] : {std::pair{1, 0}, {3, 2}}) {
    char* row = &bits[static_cast<size_t>(y * rowSize)];
    // Ink clears a bit: x = 3 is mask 10. The first byte is enough for five dots.
    if (page.bitCount == 1)
      row[0] &= static_cast<char>(~(0x80 >> x));
    else
      std::fill_n(row + 3 * x, 3, '\0');
  }
  BandLines reader(page);
  std::vector<std::string> lines;
  for (int i = 0; i < page.lineCount(); ++i) {
    const auto line = reader.read(band, i, page.lineCount());
    lines.emplace_back();
    // Looks at a dot's third byte, which is enough because ink and white have three equal bytes
    // here. A white line comes empty and leaves an empty string.
    for (size_t dot = 0; dot < line.size(); dot += 3) lines.back() += line[dot + 2] ? ' ' : 'x';
  }
  return lines;
}

TEST(BandLines, AreAsTheEngineWantsThem) {
  constexpr SIZE kArea{5, 3};
  for (int format : {1, 4}) {  // 24 bits and one
    SCOPED_TRACE(format);
    EXPECT_THAT(linesOf(makeSmall(kArea, DMORIENT_PORTRAIT, 0, format)), ElementsAre(" x   ", "", "   x "));
    // Turned round, x = 1 comes to 4 - 1 = 3.
    EXPECT_THAT(linesOf(makeSmall(kArea, DMORIENT_PORTRAIT, 1, format)), ElementsAre("   x ", "", " x   "));
    // Column 1 has its ink in the top row, which is read last; column 3 has it in the bottom row,
    // which is read first.
    EXPECT_THAT(linesOf(makeSmall(kArea, DMORIENT_LANDSCAPE, 0, format)),
                ElementsAre("", "  x", "", "x  ", ""))
        << "columns from the left, each from the bottom up";
    // Column 3 is now the second line and column 1 the fourth, but each still runs from the bottom
    // up.
    EXPECT_THAT(linesOf(makeSmall(kArea, DMORIENT_LANDSCAPE, 1, format)),
                ElementsAre("", "x  ", "", "  x", ""));
  }
}

}  // namespace
}  // namespace kiv
