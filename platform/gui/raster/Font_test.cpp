/*
 * Checks fonts by exact numbers: heights, widths and pixels hold only for one revision of the
 * installed font files, which the first test verifies. Most tests ask Font::get() for a font and
 * measure it; others draw with write() and read the picture back. Level fonts are kept for the
 * whole process, so later tests may get letters that earlier ones have drawn.
 */
#include "platform/gui/raster/Font.h"

#include <gmock/gmock.h>

#include <thread>

#include "platform/gui/raster/Png.h"

namespace platform::raster {
namespace {

TEST(Font, IsTheReleaseWhoseLettersAllPicturesShow) {
  const Font::Metrics& metrics = Font::get({})->metrics();
  EXPECT_NEAR(metrics.revision, 1.07, 0.001) << "another release of the font has other letters";
  EXPECT_EQ(metrics.ascent, 10);
  EXPECT_EQ(metrics.descent, 3);
}

TEST(Font, GivesTextsTheirWidths) {
  const std::shared_ptr<const Font> plain = Font::get({}), bold = Font::get({.bold = true});
  EXPECT_EQ(plain->width(u"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"), 322);
  EXPECT_EQ(plain->width(u"Enter a single IP address or hostname"), 182);
  EXPECT_EQ(plain->width(u"Keep jobs until printing completes"), 160);
  EXPECT_EQ(bold->width(u"Add Port"), 48);
  // The width is just that of "Add P", so a letter that fills the rest exactly must still count.
  EXPECT_EQ(plain->fitting(u"Add Port", plain->width(u"Add P")), 5U);
}

TEST(Font, HasAFaceForEveryName) {
  const auto size = [](const char* face) { return Font::get({.face = face, .size = 40}); };
  EXPECT_TRUE(size("courier new")->metrics().fixedWidth);
  EXPECT_NE(size("Times New Roman")->width(u"example"), size("Arial")->width(u"example"));
  // Compares pointers: an unknown name must lead to the very font of "Arial", not to an equal one.
  EXPECT_EQ(size("Nobody's Sans"), size("Arial"));
  for (const std::string& face : Font::faces()) EXPECT_EQ(Font::get({.face = face})->metrics().size, 11);
}

TEST(Font, IsFoundByTheHeightOfItsLines) {
  for (int height : {8, 13, 20, 100, 555}) {
    const std::shared_ptr<const Font> font = Font::withHeight({}, height);
    EXPECT_LE(font->metrics().height(), height);
    // One pixel may be missing, because sizes are whole numbers and not every height has one.
    EXPECT_GE(font->metrics().height(), height - 1);
  }
}

TEST(Font, OutlinesFillTheLettersThemselves) {
  // Small ones differ a little: there the maker of the font has chosen pixels by hand.
  const std::shared_ptr<const Font> font = Font::get({.size = 60});
  // The array also holds the closing null character, so the loop compares that one too.
  for (char16_t character : u"AgOi8") {
    const Font::Letter& letter = font->letter(character);
    const Picture mask({60, 80}), outline({60, 80});
    const Region whole(mask.pixels().area());
    write({mask.pixels(), whole}, {5, 60}, *font, {&character, 1}, {.brush = 0xFFFFFF});
    Path path;
    // Outlines count in sixteenths of a pixel, so this is the same place as the pen's (5, 60)
    // above.
    path.add(font->outline(character), {5 * 16, 60 * 16});
    fill({outline.pixels(), path.inside(Path::Filling::kWinding)}, {0, 0, 60, 80}, 0xFFFFFF);
    int different = 0;
    for (int y = 0; y < 80; y++) {
      for (int x = 0; x < 60; x++) different += mask.at({x, y}) != outline.at({x, y});
    }
    // Allows one differing pixel for every three rows of the letter.
    EXPECT_LE(different, letter.mask.size.height / 3) << int(character);
  }
}

TEST(Write, DrawsWithoutGreyAndUnderlines) {
  const Picture picture({60, 16});
  const Region whole(picture.pixels().area());
  const int gone =
      write({picture.pixels(), whole}, {2, 12}, *Font::get({}), u"Ink", {.brush = 0xFF, .underlined = true});
  std::string drawn;
  // The letters stand on row 12, with 10 rows above and 3 from there on, so this reads the full
  // height of the line. The underline shows in row 13.
  for (int y = 2; y < 15; y++) {
    for (int x = 2; x < 2 + gone; x++)
      drawn += picture.at({x, y}) == 0xFF ? '#' : picture.at({x, y}) == 0 ? '.' : '?';
    drawn += '\n';
  }
  EXPECT_EQ(drawn,
            ".............\n"
            ".............\n"
            "#.......#....\n"
            "#.......#....\n"
            "#.####..#..#.\n"
            "#.#...#.#.#..\n"
            "#.#...#.##...\n"
            "#.#...#.#.#..\n"
            "#.#...#.#.#..\n"
            "#.#...#.#..#.\n"
            ".............\n"
            "#############\n"
            ".............\n");
}

TEST(Font, ServesSeveralThreads) {
  // All four threads ask for the same 12 sizes and 224 letters in the same order, so they often
  // meet while one is being made. The threads are joined when the vector goes; there is nothing to
  // compare, only to finish.
  std::vector<std::jthread> threads;
  for (int i = 0; i < 4; i++) {
    threads.emplace_back([] {
      for (int size = 8; size < 20; size++) {
        for (char16_t character = 32; character < 256; character++)
          Font::get({.size = size})->letter(character);
      }
    });
  }
}

}  // namespace
}  // namespace platform::raster
