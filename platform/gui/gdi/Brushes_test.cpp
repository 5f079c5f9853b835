/*
 * Tests brushes and pens by drawing with them on a small Canvas and comparing letters. The brushes
 * cover hatches, packed pictures and refused descriptions; the pens cover dashes, widths and
 * drawing by exclusive or.
 */
#include <gmock/gmock.h>

#include "platform/gui/gdi/Canvas.h"
#include "platform/include/winuser.h"

namespace platform::gdi {
namespace {

// The cross has its lines in column 4 and row 3 of 8. Opaque, the gaps take the background colour;
// transparent, they leave the white canvas.
TEST(Brushes, HatchesLeaveTheirGapsOrFillThem) {
  Canvas canvas({9, 9});
  const LOGBRUSH cross{BS_HATCHED, kRed, HS_CROSS};
  SelectObject(canvas, CreateBrushIndirect(&cross));
  SetBkColor(canvas, kGreen);
  PatBlt(canvas, 0, 0, 9, 2, PATCOPY);
  SetBkMode(canvas, TRANSPARENT);
  PatBlt(canvas, 0, 2, 9, 7, PATCOPY);
  EXPECT_EQ(canvas.drawn(),
            "ggggrgggg\n"
            "ggggrgggg\n"
            "....r....\n"
            "rrrrrrrrr\n"
            "....r....\n"
            "....r....\n"
            "....r....\n"
            "....r....\n"
            "....r....\n");
}

// These operations don't depend on the brush, so the gaps of the hatch must not show.
TEST(Brushes, BlackAndWhiteNeedNone) {
  Canvas canvas({9, 3});
  const LOGBRUSH lines{BS_HATCHED, kRed, HS_VERTICAL};
  SetBkMode(canvas, TRANSPARENT);
  SelectObject(canvas, CreateBrushIndirect(&lines));
  PatBlt(canvas, 0, 0, 9, 1, BLACKNESS);
  PatBlt(canvas, 0, 1, 9, 1, DSTINVERT);
  PatBlt(canvas, 0, 0, 4, 2, WHITENESS);
  EXPECT_EQ(canvas.drawn(), "....#####\n....#####\n.........\n");
}

// The layout of a packed picture: header, colour table, then rows padded to 4 bytes.
struct PackedPicture {
  BITMAPINFOHEADER header;
  RGBQUAD colours[2];
  BYTE rows[2][4];
};

TEST(Brushes, PicturesOfAnySizeRepeat) {
  // The lower row comes first.
  const PackedPicture picture{{sizeof(BITMAPINFOHEADER), 3, 2, 1, 1, BI_RGB, 0, 0, 0, 0, 0},
                              {{0, 0, 0, 0}, {0, 0, 255, 0}},
                              {{0x40}, {0x80}}};
  Canvas canvas({7, 4});
  // With the origin at 1 the upper row begins in column 1, and column 0 gets the last pixel of the
  // repeat before it.
  SetBrushOrgEx(canvas, 1, 0, nullptr);
  HBRUSH brush = CreateDIBPatternBrushPt(&picture, DIB_RGB_COLORS);
  SelectObject(canvas, brush);
  PatBlt(canvas, 0, 0, 7, 3, PATCOPY);
  PatBlt(canvas, 0, 3, 7, 1, DSTINVERT);
  EXPECT_EQ(canvas.drawn(), "#r##r##\n##r##r#\n#r##r##\n#######\n");
}

TEST(Brushes, WhatIsNoBrushIsRefused) {
  const LOGBRUSH unknown{77, 0, 0}, noHatch{BS_HATCHED, 0, 6};
  EXPECT_FALSE(CreateBrushIndirect(&unknown));
  EXPECT_FALSE(CreateBrushIndirect(&noHatch));
}

TEST(Pens, DrawTheirOwnDashesWithEndsAndBrushes) {
  Canvas canvas({14, 3});
  const LOGBRUSH red{BS_SOLID, kRed, 0};
  const DWORD lengths[] = {4, 2};
  // The lengths count in pixels here: from 1 on, 4 are drawn, 2 left out, and so on to 13. A width
  // of 3 around row 1 fills all three rows.
  HPEN wide = ExtCreatePen(PS_GEOMETRIC | PS_USERSTYLE | PS_ENDCAP_FLAT, 3, &red, 2, lengths);
  SelectObject(canvas, wide);
  MoveToEx(canvas, 1, 1, nullptr);
  LineTo(canvas, 13, 1);
  EXPECT_EQ(canvas.drawn(), ".rrrr..rrrr...\n.rrrr..rrrr...\n.rrrr..rrrr...\n");
  // A cosmetic pen can't be 2 wide, and a style of the user's own needs lengths.
  EXPECT_FALSE(ExtCreatePen(PS_COSMETIC | PS_SOLID, 2, &red, 0, nullptr));
  EXPECT_FALSE(ExtCreatePen(PS_GEOMETRIC | PS_USERSTYLE, 3, &red, 0, nullptr));
}

TEST(Pens, CombineWithWhatIsThere) {
  Canvas canvas({4, 1});
  SelectObject(canvas, CreatePen(PS_SOLID, 0, kRed));
  EXPECT_EQ(SetROP2(canvas, R2_XORPEN), R2_COPYPEN);
  // Red on white gives 0xFFFFFF ^ 0xFF0000 = 0x00FFFF. The second line restores the white in
  // columns 1 and 2.
  LineTo(canvas, 4, 0);
  MoveToEx(canvas, 1, 0, nullptr);
  LineTo(canvas, 3, 0);
  EXPECT_EQ(canvas.at(0, 0), 0x00FFFFU);
  EXPECT_EQ(canvas.at(1, 0), 0xFFFFFFU);
}

}  // namespace
}  // namespace platform::gdi
