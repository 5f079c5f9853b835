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

}  // namespace
}  // namespace kiv
