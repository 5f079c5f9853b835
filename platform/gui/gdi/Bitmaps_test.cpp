/*
 * Tests copies between contexts and pictures in memory, and the making and reading of bitmaps.
 * Most tests draw on a small Canvas and compare its letters, one for each pixel, with the expected
 * rows. Memory pairs a context with a bitmap where a test needs to draw into the bitmap itself.
 * Rows of pixels are written as 0xRRGGBB, while a COLORREF has red in its lowest byte.
 */
#include <gmock/gmock.h>

#include <vector>

#include "platform/gui/gdi/Canvas.h"

namespace platform::gdi {
namespace {

using testing::ElementsAre;

// A negative height means that the rows come from the top down. The size of the image and the
// number of colours stay 0, which leaves them to be worked out from the rest.
BITMAPINFO infoOf(int width, int height, WORD bits) {
  BITMAPINFO info{};
  info.bmiHeader = {sizeof(BITMAPINFOHEADER), width, height, 1, bits, BI_RGB, 0, 0, 0, 0, 0};
  return info;
}

/// A context in memory with a bitmap of its own.
struct Memory {
  // The context is declared before first, so it exists when the bitmap is selected into it.
  explicit Memory(HBITMAP bitmap) : bitmap(bitmap), first(SelectObject(context, bitmap)) {}
  ~Memory() {
    // The context goes first, because a bitmap counts as selected as long as its context has it.
    DeleteDC(context);
    DeleteObject(bitmap);
  }
  operator HDC() const { return context; }

  HDC context = CreateCompatibleDC(nullptr);
  HBITMAP bitmap;
  HGDIOBJ first;
};

// The brush is 0x00FF00, the source 0xABCDEF and the destination 0x123456. Where the brush has a
// 0, 0xB8074A gives source and destination, so red is 0xAB & 0x12 = 0x02; where it has a 1, it
// gives destination or inverted source, so green is 0x34 | 0x32 = 0x36.
TEST(Copies, EveryOperationFollowsItsTable) {
  const struct {
    DWORD operation;
    raster::Colour result;
  } kCases[] = {{SRCINVERT, 0xB9F9B9}, {SRCAND, 0x020446},    {SRCPAINT, 0xBBFDFF},  {0xB8074A, 0x023646},
                {PATINVERT, 0x12CB56}, {0xE20746, 0x10FD10},  {SRCCOPY, 0xABCDEF},   {NOTSRCCOPY, 0x543210},
                {PATCOPY, 0x00FF00},   {DSTINVERT, 0xEDCBA9}, {MERGECOPY, 0x00CD00}, {SRCERASE, 0xA9C9A9},
                {BLACKNESS, 0},        {WHITENESS, 0xFFFFFF}};
  Canvas to({1, 1}), from({1, 1});
  SelectObject(to, CreateSolidBrush(kGreen));
  // Puts the earlier brush back, since the operations with a pattern need the green one in the
  // destination.
  auto paint = [](const Canvas& canvas, COLORREF colour) {
    HGDIOBJ brush = CreateSolidBrush(colour), before = SelectObject(canvas, brush);
    PatBlt(canvas, 0, 0, 1, 1, PATCOPY);
    SelectObject(canvas, before);
    DeleteObject(brush);
  };
  paint(from, RGB(0xAB, 0xCD, 0xEF));
  for (auto [operation, result] : kCases) {
    // Each operation changes the destination, so it is painted anew for every case.
    paint(to, RGB(0x12, 0x34, 0x56));
    EXPECT_TRUE(BitBlt(to, 0, 0, 1, 1, from, 0, 0, operation));
    EXPECT_EQ(to.at(0, 0), result) << std::hex << operation;
  }
}

TEST(Copies, StretchAndMirror) {
  // Rows of a picture in memory come from the bottom up, unless the height is negative.
  const DWORD rows[] = {0xFF0000, 0x00FF00, 0x0000FF, 0, 0, 0};
  const auto bottomUp = infoOf(3, 2, 32), topDown = infoOf(3, -2, 32);
  auto drawn = [&](auto... arguments) {
    Canvas canvas({6, 2});
    SetStretchBltMode(canvas, COLORONCOLOR);
    // The result is 2, the height of the picture, even where just one row of it is drawn.
    EXPECT_EQ(StretchDIBits(canvas, arguments..., DIB_RGB_COLORS, SRCCOPY), 2);
    return canvas.drawn();
  };
  EXPECT_EQ(drawn(0, 0, 3, 2, 0, 0, 3, 2, rows, &bottomUp), "###...\nrgb...\n");
  EXPECT_EQ(drawn(0, 0, 3, 2, 0, 0, 3, 2, rows, &topDown), "rgb...\n###...\n");
  // The source rectangle of a bottom-up picture counts from below, so row 0 is the coloured one.
  EXPECT_EQ(drawn(0, 0, 6, 1, 0, 0, 3, 1, rows, &bottomUp), "rrggbb\n......\n");
  // A negative width mirrors: the drawing begins at the right edge, 6, and runs to the left.
  EXPECT_EQ(drawn(6, 0, -6, 1, 0, 0, 3, 1, rows, &bottomUp), "bbggrr\n......\n");
  EXPECT_EQ(drawn(0, 2, 3, -2, 0, 0, 3, 2, rows, &bottomUp), "rgb...\n###...\n");
  EXPECT_EQ(drawn(1, 1, 2, 1, 1, 0, 2, 1, rows, &topDown), "......\n.gb...\n");
}

// A black and a white pixel shrink into one. The other modes keep one of the two, so the letter is
// '#' or '.'; a mixture has no letter of its own and shows as '?'.
TEST(Copies, OnlyHalftoneMixesColours) {
  const DWORD row[] = {0, 0xFFFFFF};
  const auto info = infoOf(2, 1, 32);
  Canvas canvas({1, 1});
  for (int mode : {BLACKONWHITE, WHITEONBLACK, COLORONCOLOR, HALFTONE}) {
    SetStretchBltMode(canvas, mode);
    StretchDIBits(canvas, 0, 0, 1, 1, 0, 0, 2, 1, row, &info, DIB_RGB_COLORS, SRCCOPY);
    EXPECT_EQ(canvas.drawn() == "?\n", mode == HALFTONE) << mode;
  }
}

TEST(Copies, TwoColoursBecomeInkAndPaperAndBack) {
  Canvas canvas({4, 1});
  // The low byte, 0x50, comes first in memory, and its highest bit is the leftmost pixel: 0, 1, 0,
  // 1. A 0 takes the text colour and a 1 the background colour.
  const WORD bits = 0x0050;  // .#.#
  Memory mask(CreateBitmap(4, 1, 1, 1, &bits));
  SetTextColor(canvas, kRed);
  SetBkColor(canvas, kGreen);
  BitBlt(canvas, 0, 0, 4, 1, mask, 0, 0, SRCCOPY);
  EXPECT_EQ(canvas.drawn(), "rgrg\n");
  // The mask of a picture whose background is keyed out.
  SetBkColor(canvas, kRed);
  // Going to two colours, pixels that equal the background colour of the source context become 1
  // and others 0. Red is the background now, so rgrg is stored as 1, 0, 1, 0, which the last copy
  // shows as blue and black.
  BitBlt(mask, 0, 0, 4, 1, canvas, 0, 0, SRCCOPY);
  BitBlt(canvas, 0, 0, 4, 1, mask, 0, 0, SRCCOPY);
  EXPECT_EQ(canvas.drawn(), "rrrr\n") << "ink and paper are red now";
  SetTextColor(canvas, 0);
  SetBkColor(canvas, kBlue);
  BitBlt(canvas, 0, 0, 4, 1, mask, 0, 0, SRCCOPY);
  EXPECT_EQ(canvas.drawn(), "b#b#\n");
}

TEST(Copies, HalftoneAdjustsColours) {
  // Gammas and the white reference count in ten thousandths, so this changes nothing.
  const COLORADJUSTMENT neutral{sizeof neutral, 0, 0, 10000, 10000, 10000, 0, 10000, 0, 0, 0, 0};
  auto negative = neutral, bright = neutral, grey = neutral;
  negative.caFlags = CA_NEGATIVE;
  bright.caBrightness = 100;
  grey.caColorfulness = -100;
  const DWORD orange = 0xFF8000;
  const BITMAPINFO info{{sizeof(BITMAPINFOHEADER), 1, 1, 1, 32, BI_RGB, 0, 0, 0, 0, 0}, {}};
  // Negative turns 0x80 into 255 - 128 = 0x7F. Full brightness adds the whole range to each part.
  // Without colourfulness the weighted grey (5 * 255 + 9 * 128) / 16 is left, rounded to 0x98.
  for (const auto& [adjustment, expected] :
       {std::pair{neutral, 0xFF8000U}, {negative, 0x007FFFU}, {bright, 0xFFFFFFU}, {grey, 0x989898U}}) {
    Canvas canvas({2, 1});
    SetStretchBltMode(canvas, HALFTONE);
    EXPECT_TRUE(SetColorAdjustment(canvas, &adjustment));
    StretchDIBits(canvas, 0, 0, 1, 1, 0, 0, 1, 1, &orange, &info, DIB_RGB_COLORS, SRCCOPY);
    // The second pixel is drawn with the adjustment still set, to show that other modes ignore it.
    SetStretchBltMode(canvas, COLORONCOLOR);
    StretchDIBits(canvas, 1, 0, 1, 1, 0, 0, 1, 1, &orange, &info, DIB_RGB_COLORS, SRCCOPY);
    EXPECT_EQ(canvas.at(0, 0), expected);
    EXPECT_EQ(canvas.at(1, 0), orange);
  }
}

// Programs send large pictures in strips: the lowest first, as the picture stores them.
TEST(Copies, DIBsGoToTheDeviceInStrips) {
  struct {
    BITMAPINFOHEADER header{sizeof(BITMAPINFOHEADER), 2, 3, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    DWORD rows[3][2] = {{0x0000FF, 0x0000FF}, {0x00FF00, 0x00FF00}, {0xFF0000, 0x000000}};
  } picture;
  // At 32 bits there is no colour table, so the header is all that is read of the BITMAPINFO.
  const auto* info = reinterpret_cast<const BITMAPINFO*>(&picture.header);
  Canvas canvas({6, 4});
  EXPECT_EQ(SetDIBitsToDevice(canvas, 0, 0, 2, 3, 0, 0, 0, 3, picture.rows, info, DIB_RGB_COLORS), 3);
  EXPECT_EQ(SetDIBitsToDevice(canvas, 2, 1, 2, 3, 0, 0, 1, 1, picture.rows[1], info, DIB_RGB_COLORS), 1);
  // The upper right part alone, and nothing from beyond the picture.
  EXPECT_EQ(SetDIBitsToDevice(canvas, 4, 0, 9, 2, 1, 1, 0, 3, picture.rows, info, DIB_RGB_COLORS), 3);
  EXPECT_EQ(canvas.drawn(), "r#..#.\ngg..g.\nbbgg..\n......\n");
  EXPECT_EQ(SetDIBitsToDevice(canvas, 0, 0, 2, 3, 0, 0, 3, 1, picture.rows, info, DIB_RGB_COLORS), 0);
}

TEST(Bitmaps, ProgramsShareTheBitsOfASection) {
  DWORD* rows;
  const auto info = infoOf(2, 2, 32);
  Memory memory(
      CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, reinterpret_cast<LPVOID*>(&rows), nullptr, 0));
  EXPECT_THAT(std::vector(rows, rows + 4), ElementsAre(0, 0, 0, 0));
  SelectObject(memory, CreateSolidBrush(kRed));
  // This paints the upper row, which a bottom-up section stores last, in entries 2 and 3.
  PatBlt(memory, 0, 0, 2, 1, PATCOPY);
  EXPECT_THAT(std::vector(rows, rows + 4), ElementsAre(0, 0, 0xFF0000, 0xFF0000)) << "the lowest row first";
  rows[0] = 0x0000FF;
  Canvas canvas({2, 2});
  BitBlt(canvas, 0, 0, 2, 2, memory, 0, 0, SRCCOPY);
  EXPECT_EQ(canvas.drawn(), "rr\nb#\n");

  DIBSECTION section;
  EXPECT_EQ(GetObjectA(memory.bitmap, sizeof section, &section), static_cast<int>(sizeof section));
  EXPECT_EQ(section.dsBm.bmBits, rows);
  EXPECT_EQ(section.dsBmih.biHeight, 2);
}

TEST(Bitmaps, AColourTableIsHandedOn) {
  // BITMAPINFO has room for one colour only; the table runs on into more.
  struct {
    BITMAPINFO info;
    RGBQUAD more[255];
  } palette{infoOf(4, 1, 8), {}};
  palette.info.bmiHeader.biClrUsed = 3;
  palette.info.bmiColors[0] = {0, 0, 0xFF, 0};
  palette.more[0] = {0, 0xFF, 0, 0};
  palette.more[1] = {0xFF, 0, 0, 0};
  BYTE* row;
  Memory memory(
      CreateDIBSection(nullptr, &palette.info, DIB_RGB_COLORS, reinterpret_cast<LPVOID*>(&row), nullptr, 0));
  row[1] = 1;
  row[2] = 2;
  row[3] = 200;  // beyond the table
  Canvas canvas({4, 1});
  BitBlt(canvas, 0, 0, 4, 1, memory, 0, 0, SRCCOPY);
  EXPECT_EQ(canvas.drawn(), "rgb#\n");

  RGBQUAD colours[256];
  EXPECT_EQ(GetDIBColorTable(memory, 0, 256, colours), 3u);
  EXPECT_EQ(colours[0].rgbRed, 0xFF);
  EXPECT_EQ(colours[2].rgbBlue, 0xFF);
  EXPECT_EQ(GetDIBColorTable(memory, 2, 256, colours), 1u);
  // The canvas has no section selected, so there is no table to give.
  EXPECT_EQ(GetDIBColorTable(canvas, 0, 256, colours), 0u);
}

TEST(Bitmaps, GetDIBitsGivesRowsInAnyForm) {
  Canvas like({1, 1});
  Memory memory(CreateCompatibleBitmap(like, 1, 3));
  const COLORREF kRows[] = {kRed, kGreen, kBlue};
  for (int y = 0; y < 3; ++y) {
    const POINT at{0, y};
    HGDIOBJ brush = CreateSolidBrush(kRows[y]), before = SelectObject(memory, brush);
    PatBlt(memory, at.x, at.y, 1, 1, PATCOPY);
    SelectObject(memory, before);
    DeleteObject(brush);
  }
  // A bit count of 0 asks for the bitmap's own form, which the next call then uses.
  auto info = infoOf(0, 0, 0);
  EXPECT_EQ(GetDIBits(like, memory.bitmap, 0, 0, nullptr, &info, DIB_RGB_COLORS), 3);
  EXPECT_EQ(info.bmiHeader.biHeight, 3);
  EXPECT_EQ(info.bmiHeader.biBitCount, 32);

  DWORD rows[3]{};
  // From the second lowest row on only two are left, green and then red. The third entry stays
  // untouched.
  EXPECT_EQ(GetDIBits(like, memory.bitmap, 1, 5, rows, &info, DIB_RGB_COLORS), 2);
  EXPECT_THAT(rows, ElementsAre(0x00FF00, 0xFF0000, 0));
  // A row of one 24-bit pixel is padded from 3 to 4 bytes, so each DWORD still holds one row. The
  // mask below leaves out the padding.
  info = infoOf(1, -3, 24);
  EXPECT_EQ(GetDIBits(like, memory.bitmap, 0, 2, rows, &info, DIB_RGB_COLORS), 2);
  EXPECT_EQ(rows[0] & 0xFFFFFF, 0xFF0000u);
  EXPECT_EQ(rows[1] & 0xFFFFFF, 0x00FF00u);
}

TEST(Bitmaps, ImpossibleFormsAreRefused) {
  auto isRefused = [](BITMAPINFO info) {
    LPVOID bits;
    return !CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
  };
  EXPECT_FALSE(isRefused(infoOf(1, 1, 24)));
  EXPECT_TRUE(isRefused(infoOf(0, 1, 32)));
  // This height has no positive counterpart in an int.
  EXPECT_TRUE(isRefused(infoOf(1, INT_MIN, 32)));
  EXPECT_TRUE(isRefused(infoOf(0x10000, 0x10000, 32)));
  EXPECT_TRUE(isRefused(infoOf(1, 1, 7)));
  auto tooManyColours = infoOf(1, 1, 8);
  tooManyColours.bmiHeader.biClrUsed = 257;
  EXPECT_TRUE(isRefused(tooManyColours));
}

}  // namespace
}  // namespace platform::gdi
