/*
 * Checks the pictures that Pages makes of small documents written as hexadecimal text. print feeds
 * a document into Pages and waits for its pictures, and page reads one of them back from the disk,
 * so a test has to print before it looks.
 */
#include "platform/devices/functions/Pages.h"

#include <gtest/gtest.h>

#include <fstream>

#include "platform/computer/Bytes.h"
#include "platform/computer/Computer.h"
#include "platform/gui/raster/Png.h"

namespace platform {
namespace {

class TrayTest : public testing::Test {
protected:
  /// Answers whether the disk had room for the pictures.
  bool print(const char* document) {
    Pages pages(Computer::own().file("C:\\document-1.prn"));
    // Byte by byte, so that the commands arrive torn and Pages has to put them together.
    for (char byte : bytesOf(document)) pages.add({&byte, 1});
    return pages.end();
  }
  std::optional<raster::Picture> page(int number) {
    std::ifstream file(Computer::own().file("C:\\document-1-page-" + std::to_string(number) + ".png"),
                       std::ios::binary);
    const std::string bytes(std::istreambuf_iterator<char>(file), {});
    return raster::fromPng(std::as_bytes(std::span(bytes)));
  }
};

TEST_F(TrayTest, HasAPictureOfEachPage) {
  print(
      "1B 40 "
      "1B 2A 70 00 06 00*3 02 00*3 00*16 "
      "1B 2A 6C 00 01 00*3 0B 00*3 FF FF*3 01 FF 00*2 00 FF 00 "  // white twice, red, green
      "1B 2A 65 00 "
      "1B 2A 70 00 01 00*3 01 00*3 00*16 "
      "1B 2A 6C 00 02 00*3 04 00*3 00 00*3 "  // below the page's end, as on a banner
      "1B 2A 65 00 1B 2A 82 00 00 00 00 AC");
  const auto first = page(1).value(), second = page(2).value();
  EXPECT_EQ(first.pixels().size, (raster::Size{6, 2}));
  const raster::Colour kRow[] = {0xFFFFFF, 0xFFFFFF, 0xFF0000, 0x00FF00, 0xFFFFFF, 0xFFFFFF};
  for (int x = 0; x < 6; ++x) {
    EXPECT_EQ(first.at({x, 0}), 0xFFFFFFu) << x;
    EXPECT_EQ(first.at({x, 1}), kRow[x]) << x;
  }
  // The page is one row high, but its line has number 2, so rows 0 to 2 exist.
  EXPECT_EQ(second.pixels().size, (raster::Size{1, 3}));
  EXPECT_EQ(second.at({0, 2}), 0u);
}

TEST_F(TrayTest, TellsWhenAPictureCannotBeKept) {
  const char kTwoPages[] =
      "1B 40 1B 2A 70 00 01 00*3 01 00*3 00*16 1B 2A 65 00 1B 2A 70 00 01 00*3 01 00*3 00*16 1B 2A 65 00";
  EXPECT_TRUE(print(kTwoPages));
  const auto first = Computer::own().file("C:\\document-1-page-1.png");
  std::filesystem::remove(first);
  std::filesystem::create_directory(first);
  // A directory now has the name of the first picture, so saving that fails, and the success of
  // the second page must not hide it.
  EXPECT_FALSE(print(kTwoPages));
}

TEST_F(TrayTest, HasNoneOfWhatIsNoPage) {
  // In turn: text before the start, a width beyond 65536, a page's end without a page, and a run
  // of 257 - 129 = 128 pixels in a row of one.
  for (const char* document :
       {"'just a text' 1B 40", "1B 40 1B 2A 70 00 FF*24", "1B 40 1B 2A 65 00",
        "1B 40 1B 2A 70 00 01 00*3 01 00*3 00*16 1B 2A 6C 00 00*4 04 00*3 81 00*3 1B 2A 65 00"}) {
    print(document);
    EXPECT_FALSE(page(1)) << document;
  }
}

}  // namespace
}  // namespace platform
