#include "platform/gui/look/Sheet.h"

#include <gtest/gtest.h>

using namespace platform;

TEST(Look, PaintsEachPartAsItsPicture) {
  struct {
    const char* what;
    int width, height;
    void (*paint)(Sheet&);
    const char* picture;
  } const parts[] = {
      {"button", 6, 5, [](Sheet& s) { look::button(s, s.area(), look::kPlain); },
       "WWWWWD\n"
       "W...gD\n"
       "W...gD\n"
       "WggggD\n"
       "DDDDDD\n"},
      {"default button", 7, 6, [](Sheet& s) { look::button(s, s.area(), look::kDefault); },
       "#######\n"
       "#WWWWD#\n"
       "#W..gD#\n"
       "#WgggD#\n"
       "#DDDDD#\n"
       "#######\n"},
      {"pressed button", 5, 4, [](Sheet& s) { look::button(s, s.area(), look::kPressed); },
       "ggggg\n"
       "g...g\n"
       "g...g\n"
       "ggggg\n"},
      {"window", 8, 7, [](Sheet& s) { look::windowFrame(s, s.area(), WS_POPUP | WS_DLGFRAME, 0); },
       ".......D\n"
       ".WWWWWgD\n"
       ".W....gD\n"
       ".W....gD\n"
       ".W....gD\n"
       ".ggggggD\n"
       "DDDDDDDD\n"},
      {"checked box", 13, 13,
       [](Sheet& s) {
         look::checkBox(s, {0, 0}, look::kChecked);
       },
       "ggggggggggggW\n"
       "gDDDDDDDDDD.W\n"
       "gDWWWWWWWWW.W\n"
       "gDWWWWWWW#W.W\n"
       "gDWWWWWW##W.W\n"
       "gDW#WWW###W.W\n"
       "gDW##W###WW.W\n"
       "gDW#####WWW.W\n"
       "gDWW###WWWW.W\n"
       "gDWWW#WWWWW.W\n"
       "gDWWWWWWWWW.W\n"
       "g...........W\n"
       "WWWWWWWWWWWWW\n"},
      {"chosen radio button", 12, 12,
       [](Sheet& s) {
         look::radioButton(s, {0, 0}, look::kChecked);
       },
       "....gggg....\n"
       "..ggDDDDgg..\n"
       ".gDDWWWWDDW.\n"
       ".gDWWWWWW.W.\n"
       "gDWWW##WWW.W\n"
       "gDWW####WW.W\n"
       "gDWW####WW.W\n"
       "gDWWW##WWW.W\n"
       ".gDWWWWWW.W.\n"
       ".g..WWWW..W.\n"
       "..WW....WW..\n"
       "....WWWW....\n"},
      {"group box", 8, 11, [](Sheet& s) { look::groupBox(s, s.area(), "", look::kPlain); },
       "........\n"
       "........\n"
       "........\n"
       "........\n"
       "........\n"
       "........\n"
       "ggggggg.\n"
       "gWWWWWgW\n"
       "gW....gW\n"
       "gggggggW\n"
       ".WWWWWWW\n"},
      {"disabled arrow", 16, 9,
       [](Sheet& s) {
         look::arrow(s, {0, 0, 16, 9}, look::Way::kDown, look::kDisabled);
       },
       "................\n"
       "................\n"
       "................\n"
       ".....ggggg......\n"
       "......gggWW.....\n"
       ".......gWW......\n"
       "........W.......\n"
       "................\n"
       "................\n"},
      {"focus", 7, 5, [](Sheet& s) { look::focus(s, s.area()); },
       ".?.?.?.\n"
       "?.....?\n"
       ".......\n"
       "?.....?\n"
       ".?.?.?.\n"},
  };
  for (auto& part : parts) {
    Sheet sheet(part.width, part.height);
    part.paint(sheet);
    EXPECT_EQ(sheet.asText(), part.picture) << part.what;
  }
}

TEST(Look, HasExactlyTheDesktopsColours) {
  Sheet sheet(474, 469);
  constexpr DWORD kStyle = WS_POPUP | WS_CAPTION | WS_SYSMENU;
  look::windowFrame(sheet, sheet.area(), kStyle, 0);
  look::caption(sheet, {3, 3, 471, 3 + GetSystemMetrics(SM_CYCAPTION)}, {"Add Port", kStyle, 0, true});
  RECT field{96, 50, 380, 73}, paper{98, 52, 378, 71};
  FillRect(sheet, &paper, look::brush(COLOR_WINDOW));
  look::sunkenEdge(sheet, field);
  look::pushButton(sheet, {266, 428, 341, 451}, "Cancel", look::kPlain);
  struct {
    int x, y;
    DWORD colour;
  } const points[] = {
      {0, 0, 0xD4D0C8},     {1, 1, 0xFFFFFF},     {472, 467, 0x808080}, {473, 468, 0x404040},
      {3, 3, 0x0A246A},     {237, 3, 0x5877AD},   {470, 3, 0xA6CAF0},   {3, 21, 0xD4D0C8},
      {266, 428, 0xFFFFFF}, {339, 449, 0x808080}, {340, 450, 0x404040}, {96, 50, 0x808080},
      {97, 51, 0x404040},   {98, 52, 0xFFFFFF},   {379, 72, 0xFFFFFF},
  };
  for (auto& point : points)
    EXPECT_EQ(sheet.at(point.x, point.y), point.colour) << point.x << ", " << point.y;
}

// From the right; a window that can be minimised has no help.
TEST(Look, PutsCaptionBoxesWhereTheStylesWantThem) {
  using Box = look::CaptionBox;
  constexpr RECT kBar{3, 3, 203, 22};
  auto left = [&](Box box, DWORD style, DWORD extendedStyle) {
    return look::captionBox(kBar, box, style, extendedStyle).left;
  };
  constexpr DWORD kSizes = WS_SYSMENU | WS_MINIMIZEBOX | WS_MAXIMIZEBOX;
  EXPECT_EQ(left(Box::kClose, WS_SYSMENU, 0), 185);
  EXPECT_EQ(left(Box::kHelp, WS_SYSMENU, WS_EX_CONTEXTHELP), 167);
  EXPECT_EQ(left(Box::kMaximise, kSizes, WS_EX_CONTEXTHELP), 167);
  EXPECT_EQ(left(Box::kMinimise, kSizes, WS_EX_CONTEXTHELP), 151);
  EXPECT_EQ(left(Box::kHelp, kSizes, WS_EX_CONTEXTHELP), 0);
  EXPECT_EQ(left(Box::kClose, WS_MINIMIZEBOX, 0), 0);
}

TEST(Look, LeavesADisabledTextEngraved) {
  Sheet plain(40, 13), engraved(40, 13);
  look::text(plain, plain.area(), "Ink", DT_SINGLELINE);
  look::text(engraved, engraved.area(), "Ink", DT_SINGLELINE, look::kDisabled);
  for (int y = 0; y < 12; ++y)
    for (int x = 0; x < 39; ++x) {
      if (plain.at(x, y) != 0) continue;
      EXPECT_EQ(engraved.at(x, y), 0x808080u);
      EXPECT_EQ(engraved.at(x + 1, y + 1), plain.at(x + 1, y + 1) ? 0xFFFFFFu : 0x808080u);
    }
}
