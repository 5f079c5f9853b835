/*
 * Writes pictures out as PNG and reads them back, comparing the colours pixel by pixel, for a
 * palette format and for both byte orders of 24-bit pixels. Half a file and an empty one must give
 * no picture.
 */
#include "platform/gui/raster/Png.h"

#include <gmock/gmock.h>

#include "platform/gui/raster/Draw.h"

namespace platform::raster {
namespace {

TEST(Png, KeepsEveryPixel) {
  const Picture picture({7, 5}, Format::k8, {0x123456, 0xFF0000, 0x00FF01});
  // The clip is smaller than the filled rectangle, so a border keeps the picture's first entry and
  // there are two colours to tell apart.
  fill({picture.pixels(), Region({2, 1, 6, 4})}, {0, 0, 7, 5}, 0xFF0000);
  std::vector<std::byte> file = toPng(picture.pixels());
  const std::optional<Picture> read = fromPng(file);
  ASSERT_TRUE(read);
  ASSERT_EQ(read->pixels().size, picture.pixels().size);
  for (int y = 0; y < 5; y++) {
    for (int x = 0; x < 7; x++) EXPECT_EQ(read->at({x, y}), picture.at({x, y}));
  }
  file.resize(file.size() / 2);
  EXPECT_FALSE(fromPng(file));
  EXPECT_FALSE(fromPng({}));
}

// Windows store them from the bottom up, printed pages have red first.
TEST(Png, TakesFullColoursAsTheyLie) {
  for (Format format : {Format::k24, Format::k24RedFirst}) {
    const Picture picture({3, 2}, format);
    fill({picture.pixels(), Region({0, 0, 3, 1})}, {0, 0, 3, 2}, 0x123456);
    Pixels flipped = picture.pixels();
    // Row 1 becomes the top and the pitch runs backwards, so the filled row comes out as row 1.
    flipped.top = flipped.row(1);
    flipped.pitch = -flipped.pitch;
    EXPECT_EQ(fromPng(toPng(picture.pixels()))->at({2, 0}), Colour{0x123456});
    EXPECT_EQ(fromPng(toPng(flipped))->at({2, 1}), Colour{0x123456});
  }
}

}  // namespace
}  // namespace platform::raster
