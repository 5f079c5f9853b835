/*
 * Exercises contexts, regions, objects and palettes through the calls that programs make. Drawing
 * goes to a Canvas, whose picture is compared as text with one character for each pixel and one
 * line for each row. The object tests follow handles through selecting and deleting, and watch
 * countObjects where lifetime matters. The palette test runs in a program of its own, because the
 * screen's colours come from the settings that it is started with.
 */
#include <gmock/gmock.h>

#include <thread>

#include "platform/computer/Growth.h"
#include "platform/computer/TestProgram.h"
#include "platform/gui/gdi/Canvas.h"
#include "platform/include/winbase.h"
#include "platform/include/winuser.h"

namespace platform::gdi {
namespace {

using testing::FieldsAre;

// FillRect takes the number of a system colour plus one in place of a brush. The one that is added
// keeps colour 0 apart from a null handle.
const HBRUSH kBlack = reinterpret_cast<HBRUSH>(ULONG_PTR{COLOR_WINDOWTEXT + 1});

RECT clipBoxOf(HDC context, int kind) {
  RECT box;
  EXPECT_EQ(GetClipBox(context, &box), kind);
  return box;
}

TEST(Contexts, AChildDrawsInItsOwnCoordinatesAndWhereItIsVisible) {
  Canvas window({8, 4});
  const RECT all{-100, -100, 100, 100};
  // The visible part is given on the surface, 2 to 7 across and 1 to 4 down. Less the origin (2,
  // 1), the child sees it as 0, 0, 5, 3.
  HDC child = openContext(window.surface(), {2, 1}, raster::Region(raster::Rect{2, 1, 7, 4}));
  EXPECT_THAT(clipBoxOf(child, SIMPLEREGION), FieldsAre(0, 0, 5, 3));
  SelectObject(child, GetStockObject(BLACK_BRUSH));
  PatBlt(child, 0, 0, 1, 1, PATCOPY);
  EXPECT_EQ(window.surface()->takeDrawn(), (raster::Rect{2, 1, 3, 2}));

  // In the child's coordinates; on the surface it is 4, 1, 22, 3. What is visible ends at 7, so
  // three columns in two rows are left to fill.
  HRGN region = CreateRectRgn(2, 0, 20, 2);
  EXPECT_EQ(SelectClipRgn(child, region), SIMPLEREGION);
  DeleteObject(region);  // the context has a copy
  FillRect(child, &all, kBlack);
  EXPECT_EQ(window.drawn(),
            "........\n"
            "..#.###.\n"
            "....###.\n"
            "........\n");

  // The window moves within its picture, and something comes to lie above it.
  placeContext(child, window.surface(), {0, 0}, raster::Region(raster::Rect{0, 0, 3, 1}));
  // The region now begins at 2 on the surface and what is visible ends at 3, which leaves a single
  // pixel of the first row.
  FillRect(child, &all, kBlack);
  EXPECT_EQ(window.drawn().substr(0, 9), "..#.....\n") << "what was selected still holds";
  SelectClipRgn(child, nullptr);
  FillRect(child, &all, kBlack);
  EXPECT_EQ(window.drawn().substr(0, 9), "###.....\n");

  placeContext(child, window.surface(), {0, 0}, {});  // hidden
  EXPECT_THAT(clipBoxOf(child, NULLREGION), FieldsAre(0, 0, 0, 0));
  EXPECT_TRUE(closeContext(child));
  EXPECT_FALSE(PatBlt(child, 0, 0, 1, 1, PATCOPY));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
}

TEST(Contexts, DrawingOffTheScreenComesBackToItsPlace) {
  // The canvas's context begins one pixel to the right, so what is drawn at 3 and 4 shows up in
  // columns 4 and 5.
  Canvas window({8, 3}, {1, 0});
  HRGN region = CreateRectRgn(2, 1, 6, 3);
  SelectClipRgn(window, region);
  const RECT box = clipBoxOf(window, SIMPLEREGION);

  HDC memory = CreateCompatibleDC(window);
  HBITMAP bitmap = CreateCompatibleBitmap(window, box.right - box.left, box.bottom - box.top);
  HGDIOBJ first = SelectObject(memory, bitmap);
  // The bitmap is only as large as the clip box. With this origin the program's (2, 1) falls on
  // the bitmap's (0, 0), and the same coordinates serve for the window and for the memory.
  SetWindowOrgEx(memory, box.left, box.top, nullptr);
  EXPECT_THAT(clipBoxOf(memory, SIMPLEREGION), FieldsAre(2, 1, 6, 3));
  const RECT all{0, 0, 8, 3}, some{3, 0, 5, 2};
  FillRect(memory, &all, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
  // Row 0 of this lies above the bitmap and is lost, so one row of two black pixels is copied
  // back.
  FillRect(memory, &some, kBlack);
  BitBlt(window, box.left, box.top, 4, 2, memory, box.left, box.top, SRCCOPY);
  EXPECT_EQ(window.drawn(),
            "........\n"
            "....##..\n"
            "........\n");
  EXPECT_EQ(SelectObject(memory, first), bitmap);
  DeleteDC(memory);
  DeleteObject(bitmap);
  DeleteObject(region);
}

TEST(Contexts, AKeyedPictureIsDrawnThroughItsRegion) {
  // Laid out as RGNDATA, with the rectangles right behind the header. Three of the four places
  // count; their rows are out of order and the bounds are inside out, and the region must come out
  // right all the same.
  struct {
    RGNDATAHEADER header{sizeof(RGNDATAHEADER), RDH_RECTANGLES, 3, 0, {INT_MAX, INT_MAX, 0, 0}};
    RECT runs[4] = {{1, 1, 3, 2}, {0, 0, 1, 1}, {2, 0, 4, 1}};
  } data;
  HRGN opaque = ExtCreateRegion(nullptr, sizeof data, reinterpret_cast<const RGNDATA*>(&data));
  Canvas canvas({4, 2});
  // Selecting a region clips the context to it, as SelectClipRgn does.
  SelectObject(canvas, opaque);
  const RECT all{0, 0, 4, 2};
  FillRect(canvas, &all, kBlack);
  EXPECT_EQ(canvas.drawn(), "#.##\n.##.\n");
  DeleteObject(opaque);

  // Five rectangles would need 16 bytes more than the size that is passed, so the call must refuse
  // rather than read on.
  data.header.nCount = 5;  // more than there are
  EXPECT_EQ(ExtCreateRegion(nullptr, sizeof data, reinterpret_cast<const RGNDATA*>(&data)), nullptr);
}

TEST(Contexts, RegionsCombine) {
  // The two overlap from 2 to 4. RGN_XOR therefore leaves 0 to 2 and 4 to 6, which is complex
  // although its box is the same as that of RGN_OR.
  HRGN one = CreateRectRgn(0, 0, 4, 4), other = CreateRectRgn(2, 0, 6, 4), result = CreateRectRgn(0, 0, 0, 0);
  const struct {
    int how, kind;
    RECT box;
  } kCases[] = {{RGN_AND, SIMPLEREGION, {2, 0, 4, 4}},
                {RGN_OR, SIMPLEREGION, {0, 0, 6, 4}},
                {RGN_XOR, COMPLEXREGION, {0, 0, 6, 4}},
                {RGN_DIFF, SIMPLEREGION, {0, 0, 2, 4}},
                {RGN_COPY, SIMPLEREGION, {0, 0, 4, 4}}};
  for (const auto& [how, kind, expected] : kCases) {
    RECT box;
    EXPECT_EQ(CombineRgn(result, one, other, how), kind) << how;
    EXPECT_EQ(GetRgnBox(result, &box), kind) << how;
    EXPECT_THAT(box, FieldsAre(expected.left, expected.top, expected.right, expected.bottom)) << how;
  }
  // The region is now 10, 1, 14, 5. Right and bottom edges do not belong to it, so 13 is inside
  // and 14 is not.
  OffsetRgn(one, 10, 1);
  EXPECT_TRUE(PtInRegion(one, 13, 4));
  EXPECT_FALSE(PtInRegion(one, 14, 4));
  // The result may be one of the sources, or both, as here.
  EXPECT_EQ(CombineRgn(one, one, one, RGN_XOR), NULLREGION);
  EXPECT_EQ(CombineRgn(one, one, static_cast<HRGN>(GetStockObject(BLACK_PEN)), RGN_OR), ERROR);
  for (HRGN region : {one, other, result}) DeleteObject(region);
}

TEST(Objects, LiveUntilTheyAreSelectedOut) {
  Canvas canvas({1, 1});
  HBRUSH brush = CreateSolidBrush(kRed);
  HGDIOBJ first = SelectObject(canvas, brush);
  // Counted while the brush is selected, so that the lines below can tell deleting it from its
  // real end.
  const long before = countObjects();
  // Deleting works once and takes the handle from the program, but the context goes on drawing
  // with the brush. It still counts until another takes its place, and only then does the number
  // fall by one.
  EXPECT_TRUE(DeleteObject(brush));
  EXPECT_FALSE(DeleteObject(brush));
  PatBlt(canvas, 0, 0, 1, 1, PATCOPY);
  EXPECT_EQ(canvas.drawn(), "r\n");
  EXPECT_EQ(countObjects(), before);
  EXPECT_EQ(SelectObject(canvas, first), brush);
  EXPECT_EQ(countObjects(), before - 1);
  // The object has ended, so its old handle selects nothing.
  EXPECT_EQ(SelectObject(canvas, brush), nullptr);
}

TEST(Objects, EndByTheirOwnCallsAlone) {
  HPEN pen = CreatePen(PS_SOLID, 1, 0);
  HANDLE event = CreateEventA(nullptr, FALSE, FALSE, nullptr);
  // Kernel handles and drawing objects each have their own closing call, and the wrong one must
  // fail without harming the object: the right calls below still succeed.
  EXPECT_FALSE(CloseHandle(pen));
  EXPECT_FALSE(DeleteObject(event));
  EXPECT_FALSE(DeleteDC(reinterpret_cast<HDC>(pen)));
  EXPECT_TRUE(DeleteObject(pen));
  EXPECT_TRUE(CloseHandle(event));
  // For a stock object the answer is TRUE, yet it stays, as the description read afterwards shows.
  EXPECT_TRUE(DeleteObject(GetStockObject(WHITE_PEN)));
  LOGPEN description;
  EXPECT_EQ(GetObjectA(GetStockObject(WHITE_PEN), sizeof description, &description),
            static_cast<int>(sizeof description));
  EXPECT_EQ(description.lopnColor, 0xFFFFFFu);
}

TEST(Objects, ABitmapIsInOneContextAtATime) {
  HDC one = CreateCompatibleDC(nullptr), other = CreateCompatibleDC(nullptr);
  HBITMAP bitmap = CreateBitmap(1, 1, 1, 32, nullptr);
  // Both contexts begin with this same bitmap, so the rule of one context at a time does not hold
  // for it. That is why the other context answers with it further down.
  HGDIOBJ first = SelectObject(one, bitmap);
  EXPECT_NE(first, nullptr);
  EXPECT_EQ(SelectObject(other, bitmap), nullptr);
  // Selecting what is selected already is no conflict; the answer is the bitmap itself.
  EXPECT_EQ(SelectObject(one, bitmap), bitmap);
  EXPECT_EQ(SelectObject(one, first), bitmap);
  EXPECT_EQ(SelectObject(other, bitmap), first);
  DeleteDC(other);  // lets it go
  EXPECT_EQ(SelectObject(one, bitmap), first);
  DeleteDC(one);
  DeleteObject(bitmap);
}

TEST(Objects, NothingStaysBehind) {
  expectNoGrowth([] {
    Canvas canvas({4, 4});
    HDC memory = CreateCompatibleDC(canvas);
    HBITMAP bitmap = CreateCompatibleBitmap(canvas, 3, 3);
    // make_unique fills the description with zeros, which must be enough to get a font.
    HFONT font = CreateFontIndirectA(std::make_unique<LOGFONTA>().get());
    SelectObject(memory, bitmap);
    SelectObject(memory, font);
    TextOutA(memory, 0, 0, "a", 1);
    BitBlt(canvas, 0, 0, 3, 3, memory, 0, 0, SRCCOPY);
    DeleteDC(memory);
    DeleteObject(bitmap);
    DeleteObject(font);
  });
}

// Each thread has canvases of its own, but brush, font and region are common to both. The region
// moves by 1 and back in each round, so in whatever order the threads' moves fall, they cancel out
// and it ends where it began.
TEST(Objects, ThreadsShareThem) {
  HBRUSH brush = CreateSolidBrush(kRed);
  HFONT font = static_cast<HFONT>(GetStockObject(DEFAULT_GUI_FONT));
  HRGN region = CreateRectRgn(0, 0, 5, 5);
  auto draw = [&] {
    for (int i = 0; i < 200; ++i) {
      Canvas canvas({20, 20});
      SelectObject(canvas, font);
      const RECT all{0, 0, 20, 20};
      OffsetRgn(region, 1, 0);
      SelectClipRgn(canvas, region);
      OffsetRgn(region, -1, 0);
      FillRect(canvas, &all, brush);
      TextOutA(canvas, 0, 0, "abc", 3);
    }
  };
  std::thread other(draw);
  draw();
  other.join();
  EXPECT_TRUE(PtInRegion(region, 4, 4));
  DeleteObject(region);
  DeleteObject(brush);
}

/// A window, as far as palettes go.
struct WindowSurface : PictureSurface {
  WindowSurface() : PictureSurface(raster::Picture({1, 1})) {}
  bool isInFront() const override { return isActive; }
  void paletteChanged() override { ++told; }

  bool isActive = true;
  int told = 0;
};

TEST_PROGRAM(palettes) {
  auto window = std::make_shared<WindowSurface>();
  HDC context = openContext(window, {}, raster::Region(raster::Rect{0, 0, 1, 1}));
  // Has the layout of LOGPALETTE, whose own array is declared with one entry only.
  struct {
    WORD version = 0x300, count = 256;
    PALETTEENTRY entries[256]{};
  } description;
  // Makes a new palette each time, so that an equal result cannot come from an equal handle. The
  // one before is selected again ahead of deleting.
  auto realize = [&](BOOL inBackground = FALSE) {
    HPALETTE palette = CreatePalette(reinterpret_cast<const LOGPALETTE*>(&description));
    HPALETTE before = SelectPalette(context, palette, inBackground);
    printf(" %u", RealizePalette(context));
    SelectPalette(context, before, FALSE);
    DeleteObject(palette);
  };
  printf("%d:", GetDeviceCaps(context, SIZEPALETTE));
  realize();
  realize();  // another palette with the same colours
  description.entries[7].peRed = 1;
  // The colours differ now, but a palette in the background must not change the screen, and
  // neither must one of a window that is not in front.
  realize(TRUE);
  window->isActive = false;
  realize();
  window->isActive = true;
  // The changed colours take effect only here, so the window is told a second time.
  realize();
  printf(", told %d\n", window->told);
  return 0;
}

TEST(Palettes, OnlyTheWindowInFrontDecidesAboutTheScreensColours) {
  auto said = [](const char* settings) {
    Program program = Computer::own().start("palettes", settings);
    program.wait();
    return program.output();
  };
  // The numbers after the colon are the answers of RealizePalette in order: all entries, nothing
  // for equal colours, nothing in the background, nothing behind, and all again.
  EXPECT_EQ(said("colours=256"), "256: 256 0 0 0 256, told 2\n");
  // A screen without a palette has size 0, and realizing changes and tells nothing.
  EXPECT_EQ(said(""), "0: 0 0 0 0 0, told 0\n");
}

}  // namespace
}  // namespace platform::gdi
