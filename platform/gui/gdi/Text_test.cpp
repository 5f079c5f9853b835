/*
 * Checks fonts and text on a canvas of 200 by 60 pixels. Most cases paint the same thing twice,
 * once through the call under test and once with plain TextOut at positions worked out by hand,
 * and compare the two pictures, so the shapes of the letters need not be written down. The
 * fixture's helpers wipe the canvas after taking a picture, which lets several comparisons follow
 * each other in one test. Other cases check metrics, measured rectangles, turned text and the list
 * of fonts.
 */
#include <gmock/gmock.h>

#include <cstring>

#include "platform/gui/gdi/Canvas.h"
#include "platform/include/winuser.h"

namespace platform::gdi {
namespace {

using testing::FieldsAre;

// Height of a line in the font that a new canvas has; positions of later lines are counted with
// it.
constexpr int kLine = 13;

class Text : public testing::Test {
protected:
  // Without paper behind the letters, pictures can be compared by the letters alone.
  Text() { SetBkMode(canvas, TRANSPARENT); }

  int width(const char* text) {
    SIZE size;
    EXPECT_TRUE(GetTextExtentPoint32A(canvas, text, static_cast<int>(strlen(text)), &size));
    EXPECT_EQ(size.cy, kLine);
    return size.cx;
  }
  /// What it paints, as letters; the picture is white again afterwards.
  std::string drawn(const char* text, RECT area, UINT format) {
    // The rectangle is a copy, so a change by DrawTextA does not reach the caller.
    DrawTextA(canvas, text, -1, &area, format);
    return taken();
  }
  std::string written(int x, int y, const char* text) {
    TextOutA(canvas, x, y, text, static_cast<int>(strlen(text)));
    return taken();
  }
  std::string taken() {
    std::string rows = canvas.drawn();
    PatBlt(canvas, 0, 0, 200, 60, WHITENESS);
    return rows;
  }

  Canvas canvas{{200, 60}};
};

TEST_F(Text, TheWindowsFontHasTheMetricsOfDialogs) {
  TEXTMETRICA metrics;
  ASSERT_TRUE(GetTextMetricsA(canvas, &metrics));
  EXPECT_EQ(metrics.tmHeight, kLine);
  EXPECT_EQ(metrics.tmAscent, 10);
  EXPECT_EQ(width("Enter a single IP address or hostname"), 182);
  EXPECT_EQ(width("Keep jobs until printing completes"), 160);
  LOGFONTA description;
  GetObjectA(GetStockObject(DEFAULT_GUI_FONT), sizeof description, &description);
  description.lfWeight = FW_BOLD;
  HFONT bold = CreateFontIndirectA(&description);
  HGDIOBJ before = SelectObject(canvas, bold);
  EXPECT_EQ(width("Add Port"), 48);
  // Selecting the old font gives back the bold one, which is deleted only now that the canvas no
  // longer uses it.
  DeleteObject(SelectObject(canvas, before));
}

TEST_F(Text, HeightsAboveZeroHoldTheAccentsToo) {
  LOGFONTA description{};
  strcpy(description.lfFaceName, "Arial");
  for (int height : {-16, 18, 0}) {
    description.lfHeight = height;
    HFONT font = CreateFontIndirectA(&description);
    HGDIOBJ before = SelectObject(canvas, font);
    TEXTMETRICA metrics;
    GetTextMetricsA(canvas, &metrics);
    // A negative height counts the letters without the internal leading, a positive one the whole
    // line: -16 must leave 16 after subtracting, 18 is tmHeight itself. Zero asks for the usual
    // 13.
    EXPECT_EQ(height < 0 ? metrics.tmHeight - metrics.tmInternalLeading : metrics.tmHeight,
              height == 0 ? kLine : std::abs(height));
    DeleteObject(SelectObject(canvas, before));
  }
}

TEST_F(Text, DrawTextPutsLinesWhereTheFormatSays) {
  const RECT area{10, 5, 110, 45};
  const int room = 100 - width("Port");
  // The area is 100 wide and 40 high. Centred vertically, the line starts at 5 + 27 / 2 = 18, at
  // the bottom at 32. The last case lacks DT_SINGLELINE, without which DT_BOTTOM has no effect.
  const struct {
    UINT format;
    int x, y;
  } kCases[] = {{DT_LEFT, 10, 5},
                {DT_CENTER, 10 + room / 2, 5},
                {DT_RIGHT, 10 + room, 5},
                {DT_SINGLELINE | DT_VCENTER, 10, 5 + (40 - kLine) / 2},
                {DT_SINGLELINE | DT_BOTTOM, 10, 45 - kLine},
                {DT_BOTTOM, 10, 5}};
  for (auto [format, x, y] : kCases) EXPECT_EQ(drawn("Port", area, format), written(x, y, "Port")) << format;
}

TEST_F(Text, DrawTextBreaksLines) {
  // Exactly as wide as the first two words, so the third has to go to the next line.
  const RECT area{0, 0, width("print it"), 60};
  // Writes the expected lines one below the other; the exchange uses the present y and moves it on
  // by a line.
  auto lines = [&](std::initializer_list<const char*> texts) {
    int y = 0;
    for (const char* text : texts)
      TextOutA(canvas, 0, std::exchange(y, y + kLine), text, static_cast<int>(strlen(text)));
    return taken();
  };
  // Both spaces at the break vanish, and the new line starts with its word.
  EXPECT_EQ(drawn("print it  now", area, DT_WORDBREAK), lines({"print it", "now"}));
  EXPECT_EQ(drawn("print it now", area, DT_NOCLIP), lines({"print it now"}));
  // A carriage return with its line feed counts as one break, a line feed alone too. Two in a row
  // leave an empty line.
  EXPECT_EQ(drawn("a\r\nb\n\nc\n", area, 0), lines({"a", "b", "", "c"}));
  // In a single line the break becomes one space, and DT_WORDBREAK does nothing.
  EXPECT_EQ(drawn("a\r\nb", area, DT_SINGLELINE | DT_WORDBREAK), lines({"a b"}));
  // A word wider than the area stays whole on its own line; DT_NOCLIP lets it stick out.
  EXPECT_EQ(drawn("a printersname b", area, DT_WORDBREAK | DT_NOCLIP), lines({"a", "printersname", "b"}));
  // Only with DT_EDITCONTROL is a word itself cut, after the last letter that fits.
  EXPECT_EQ(drawn("printit now", {0, 0, width("printi"), 60}, DT_WORDBREAK | DT_EDITCONTROL),
            lines({"printi", "t", "now"}));
  // An edit control shows no half line, others cut it.
  EXPECT_EQ(drawn("a\nb", {0, 0, 50, 20}, DT_EDITCONTROL), lines({"a"}));
  // In a height of 20 there are 7 rows left for the second line, enough to make the picture
  // differ.
  EXPECT_NE(drawn("a\nb", {0, 0, 50, 20}, 0), lines({"a"}));
}

TEST_F(Text, DrawTextShortensWithDots) {
  // Just wide enough for the shortened text, so one letter more would not fit. The second text
  // fits as it is and gets no dots.
  const RECT area{0, 0, width("Print..."), 20};
  EXPECT_EQ(drawn("Printers and faxes", area, DT_END_ELLIPSIS | DT_SINGLELINE), written(0, 0, "Print..."));
  EXPECT_EQ(drawn("Print", area, DT_END_ELLIPSIS | DT_SINGLELINE), written(0, 0, "Print"));
}

TEST_F(Text, DrawTextUnderlinesTheMnemonic) {
  const RECT area{0, 0, 100, 20};
  EXPECT_EQ(drawn("A && &B&", area, DT_NOPREFIX), written(0, 0, "A && &B&"));
  // What is expected is put together by hand: a doubled ampersand gives one, the single one
  // underlines the B, and the last, with no letter after it, disappears.
  TextOutA(canvas, 0, 0, "A & B", 5);
  const int left = width("A & ");
  HBRUSH black = static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH));
  const RECT underline{left, 11, left + width("B"), 12};
  FillRect(canvas, &underline, black);
  const std::string expected = taken();
  EXPECT_EQ(drawn("A && &B&", area, 0), expected);
}

TEST_F(Text, DrawTextMeasures) {
  auto measured = [&](const char* text, UINT format, int expectedHeight) {
    // Its height of 1 must not matter, since DT_CALCRECT sets the lower border. The width of 50 is
    // what words are broken at.
    RECT area{10, 10, 60, 11};
    EXPECT_EQ(DrawTextA(canvas, text, -1, &area, format | DT_CALCRECT), expectedHeight);
    return area;
  };
  // The ampersand adds no width, and the right border moves in from 60 to the end of the text.
  EXPECT_THAT(measured("&Port", DT_SINGLELINE, kLine), FieldsAre(10, 10, 10 + width("Port"), 10 + kLine));
  EXPECT_THAT(measured("one two three", DT_WORDBREAK, 2 * kLine),
              FieldsAre(10, 10, 10 + width("one two"), 10 + 2 * kLine));
  EXPECT_TRUE(canvas.ink() == raster::Rect{}) << "nothing is drawn";
}

TEST_F(Text, AlignmentAndAdvancesPlaceEachLetter) {
  const std::string wanted = written(50, 20, "II");
  // Makes sure that there is ink at all, as two empty pictures would be equal too.
  ASSERT_NE(wanted.find('#'), std::string::npos);
  const int letter = width("I"), ascent = 10;
  const auto placed = [&](UINT alignment, int x, int y, const INT* advances) {
    SetTextAlign(canvas, alignment);
    EXPECT_TRUE(ExtTextOutW(canvas, x, y, 0, nullptr, u"II", 2, advances));
    // Set back, because the plain TextOutW calls below count on the upper left corner.
    SetTextAlign(canvas, TA_LEFT | TA_TOP);
    return taken();
  };
  // Each reference point is moved by as much as its alignment takes away, so the letters have to
  // land where they were at (50, 20).
  EXPECT_EQ(placed(TA_BASELINE, 50, 20 + ascent, nullptr), wanted);
  EXPECT_EQ(placed(TA_RIGHT | TA_BOTTOM, 50 + 2 * letter, 20 + kLine, nullptr), wanted);
  EXPECT_EQ(placed(TA_CENTER, 50 + letter, 20, nullptr), wanted);
  // The first advance puts the second letter at 80. The second one has no letter after it.
  const INT wide[] = {30, 0};
  TextOutW(canvas, 50, 20, u"I", 1);
  TextOutW(canvas, 80, 20, u"I", 1);
  const std::string apart = taken();
  EXPECT_EQ(placed(TA_LEFT, 50, 20, wide), apart);
}

TEST_F(Text, ARectangleIsFilledAndCutsOff) {
  SetBkColor(canvas, kGreen);
  const RECT area{0, 0, 3, 2};
  // Starting at -6 brings the middle of the letters into the rectangle, and the four together are
  // far wider than its 3 pixels.
  EXPECT_TRUE(ExtTextOutW(canvas, 0, -6, ETO_OPAQUE | ETO_CLIPPED, &area, u"MMMM", 4, nullptr));
  const auto rows = taken();
  // The rest of the first row, 200 pixels less the 3 of the rectangle.
  EXPECT_EQ(rows.substr(3, 197), std::string(197, '.'));
  EXPECT_EQ(rows.find_first_of("g#"), 0U);
}

TEST_F(Text, OpaqueTextHasPaper) {
  SetBkMode(canvas, OPAQUE);
  SetBkColor(canvas, kGreen);
  SetTextColor(canvas, kRed);
  TextOutA(canvas, 5, 7, "Port", 4);
  // The paper is as wide as the text and one line high, and no ink lies outside it.
  EXPECT_THAT(canvas.ink(), FieldsAre(5, 7, 5 + width("Port"), 7 + kLine));
  const std::string rows = canvas.drawn();
  EXPECT_NE(rows.find('r'), rows.npos);
  EXPECT_EQ(rows.find_first_of("#?b"), rows.npos);
}

// Each pixel of a text that lies down stands where it has gone when the paper is turned round the reference point.
TEST_F(Text, IsTurnedRoundItsReferencePoint) {
  // With an even side the reference point at 60 lies between pixels 59 and 60, so a turned picture
  // falls onto whole pixels again.
  constexpr int kSide = 120, kMiddle = kSide / 2;
  LOGFONTA font{};
  font.lfHeight = -11;
  font.lfUnderline = TRUE;
  strcpy(font.lfFaceName, "Arial");
  const auto write = [&](LONG angle, UINT alignment, int ground) {
    Canvas paper({kSide, kSide});
    // In tenths of a degree, against the clock: 900 is a quarter turn upwards.
    font.lfEscapement = angle;
    SelectObject(paper, CreateFontIndirectA(&font));
    SetBkMode(paper, ground);
    SetBkColor(paper, kGreen);
    SetTextAlign(paper, alignment);
    SIZE size;
    // The extent is that of the level text, whatever the angle.
    EXPECT_TRUE(GetTextExtentPoint32A(paper, "Graph", 5, &size));
    EXPECT_EQ(size.cx, 30);
    EXPECT_EQ(size.cy, kLine);
    TextOutA(paper, kMiddle, kMiddle, "Graph", 5);
    return paper.drawn();
  };
  // Each row has a line break at its end, hence one more than the side: (60, 60) is character
  // 7320.
  const auto at = [](const std::string& rows, int x, int y) { return rows[(kSide + 1) * y + x]; };
  for (const UINT alignment : {TA_LEFT | TA_TOP, TA_RIGHT | TA_BASELINE, TA_CENTER | TA_BOTTOM})
    for (const int ground : {TRANSPARENT, OPAQUE}) {
      const std::string level = write(0, alignment, ground), up = write(900, alignment, ground),
                        down = write(-900, alignment, ground), over = write(1800, alignment, ground);
      for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) {
          // Pixel (60, 60), the first one behind the point, must be found at (60, 59) when turned
          // up, at (59, 60) turned down and at (59, 59) upside down.
          const char pixel = at(level, x, y);
          // Between the pixels lies the point, so the next row or column is the first one behind it.
          ASSERT_EQ(at(up, y, kSide - 1 - x), pixel) << x << " " << y << "\n" << level << up;
          ASSERT_EQ(at(down, kSide - 1 - y, x), pixel) << x << " " << y << "\n" << level << down;
          ASSERT_EQ(at(over, kSide - 1 - x, kSide - 1 - y), pixel) << x << " " << y << "\n" << level << over;
        }
    }
}

TEST_F(Text, FontsAreListed) {
  std::vector<std::string> styles;
  // A callback cannot capture anything, so the list travels through the LPARAM. The cast back
  // works because the LOGFONTW is the first member of the ENUMLOGFONTW.
  auto take = [](const LOGFONTW* description, const TEXTMETRICW*, DWORD, LPARAM found) {
    const auto* font = reinterpret_cast<const ENUMLOGFONTW*>(description);
    const std::u16string name = font->elfFullName;
    reinterpret_cast<std::vector<std::string>*>(found)->emplace_back(name.begin(), name.end());
    // Not zero, so that the listing goes on, and not 1, so that the result below can only come
    // from here.
    return 7;
  };
  EXPECT_EQ(EnumFontFamiliesW(canvas, u"arial", take, reinterpret_cast<LPARAM>(&styles)), 7);
  EXPECT_THAT(styles, testing::ElementsAre("Arial", "Arial Bold", "Arial Italic", "Arial Bold Italic"));
  styles.clear();
  EnumFontFamiliesW(canvas, nullptr, take, reinterpret_cast<LPARAM>(&styles));
  EXPECT_THAT(styles, testing::IsSupersetOf({"Arial", "Times New Roman", "Courier New"}));
  // No face has this name. The callback does not run, which is why it can do without a list, and
  // the answer stays 1.
  EXPECT_EQ(EnumFontFamiliesW(canvas, u"Wingthings", take, 0), 1);
}

}  // namespace
}  // namespace platform::gdi
