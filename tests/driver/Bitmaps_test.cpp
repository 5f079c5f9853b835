// Bitmaps that programs have in memory.

#include "platform/computer/TestProgram.h"
#include "tests/driver/DriverStory.h"
#include "tests/driver/drawings.h"

namespace kiv {
namespace {

/// On each of two pages are two bitmaps, one below the other, which reach over several bands.
TEST_PROGRAM(drawsFullPages) {
  Drawing drawing;
  bool isDone = drawing.start();
  for (int page : {0, 1})
    isDone &= drawing.page([&] {
      for (int half : {0, 1}) Noise(200 + 4 * page, 3000).draw(drawing, 200 * page, 3000 * half);
    });
  return isDone && drawing.end() ? 0 : 1;
}

TEST_F(DriverStory, ABitmapIsTheSameInOneBandAndInMany) {
  plugIn();
  setMemory("268435456");
  const std::string pages = print("drawsFullPages");
  setMemory("8388608");
  EXPECT_TRUE(print("drawsFullPages") == pages);
}

constexpr int kWidth = 9598, kHeight = 12520;  // of Letter paper at 1200 dpi

/// One bitmap from edge to edge, as browsers and viewers print. Its first and its last row are black, and so is one
/// between.
TEST_PROGRAM(drawsAFinePage) {
  DEVMODEW fine = wish(DM_PRINTQUALITY);
  fine.dmPrintQuality = 1200;
  Drawing drawing(&fine);
  const struct {
    BITMAPINFOHEADER header;
    DWORD colours[2];
  } info = {{sizeof(BITMAPINFOHEADER), kWidth, -kHeight, 1, 1, BI_RGB, 0, 0, 0, 0, 0}, {0xFFFFFF, 0}};
  constexpr size_t kRow = (kWidth + 31) / 32 * 4;
  std::string rows(kRow * kHeight, '\0');
  for (size_t black : {0, 7000, kHeight - 1}) rows.replace(black * kRow, kRow, kRow, '\xFF');
  const bool isDone = drawing.start() && drawing.page([&] {
    SetDIBitsToDevice(drawing, 0, 0, kWidth, kHeight, 0, 0, 0, kHeight, rows.data(),
                      reinterpret_cast<const BITMAPINFO*>(&info), DIB_RGB_COLORS);
  });
  return isDone && drawing.end() ? 0 : 1;
}

TEST_F(DriverStory, AFinePageIsWhole) {
  plugIn("--bytes no");
  print("drawsAFinePage");
  const platform::PrintedPage page = getPage(1);
  for (int x : {0, kWidth - 1})
    for (int black : {0, 7000, kHeight - 1}) {
      EXPECT_EQ(page.at(x, black), 0u) << x << ' ' << black;
      EXPECT_EQ(page.at(x, black ? black - 1 : 1), 0xFFFFFFu) << x << ' ' << black;
    }
}

constexpr int kFine = 900, kOnPaper = kFine / 3, kLines = 18;

/// 18 lines of one dot in a bitmap of two colours, three times as fine as the paper: upright, upside down, and
/// mirrored.
TEST_PROGRAM(drawsThinLines) {
  const struct {
    BITMAPINFOHEADER header;
    DWORD colours[2];
  } info = {{sizeof(BITMAPINFOHEADER), kFine, kFine, 1, 1, BI_RGB, 0, 0, 0, 0, 0}, {0xFFFFFF, 0}};
  constexpr size_t kRow = (kFine + 31) / 32 * 4;
  std::string rows(kRow * kFine, '\0');
  for (size_t line = 0; line < kLines; ++line) rows.replace(kFine / kLines * line * kRow, kRow, kRow, '\xFF');
  Drawing drawing;
  auto draw = [&](int x, int y, int width, int height) {
    StretchDIBits(drawing, x, y, width, height, 0, 0, kFine, kFine, rows.data(),
                  reinterpret_cast<const BITMAPINFO*>(&info), DIB_RGB_COLORS, SRCCOPY);
  };
  const bool isDone = drawing.start() && drawing.page([&] {
    draw(0, 100, kOnPaper, kOnPaper);
    draw(1000, 100 + kOnPaper, kOnPaper, -kOnPaper);
    draw(2000 + kOnPaper, 100, -kOnPaper, kOnPaper);
  });
  return isDone && drawing.end() ? 0 : 1;
}

TEST_F(DriverStory, ThinLinesStayHoweverTheyAreTurned) {
  plugIn("--bytes no");
  print("drawsThinLines");
  const platform::PrintedPage page = getPage(1);
  for (int left : {0, 1000, 2000}) {
    int lines = 0;
    for (int y = 100; y < 100 + kOnPaper; ++y) lines += page.at(left + kOnPaper / 2, y) == 0;
    EXPECT_EQ(lines, kLines) << left;
  }
}

}  // namespace
}  // namespace kiv
