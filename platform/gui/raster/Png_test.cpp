#include "platform/gui/raster/Png.h"

#include <gmock/gmock.h>

#include "platform/gui/raster/Draw.h"

namespace platform::raster {
namespace {

TEST(Png, KeepsEveryPixel) {
  const Picture picture({7, 5}, Format::k8, {0x123456, 0xFF0000, 0x00FF01});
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

}  // namespace
}  // namespace platform::raster
