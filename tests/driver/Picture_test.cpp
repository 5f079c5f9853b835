#include "tests/driver/DriverStory.h"

namespace kiv {
namespace {

std::string pictureOf(const std::string& name) {
  return platform::Computer::built("files/pictures/" + name);
}

// Red and green over blue and yellow, half as wide again as high: on a turned page there is more room for it.
TEST_F(DriverStory, APictureTakesAsMuchOfThePageAsItCan) {
  plugIn();
  EXPECT_THAT(spool("picture Office \"" + pictureOf("quarters.png") + "\" --wait"),
              testing::EndsWith("printed\n"));
  const platform::PrintedPage page = getPage(1);
  EXPECT_EQ(page.at(4400, 10), 0xFF0000u);
  EXPECT_EQ(page.at(4400, 6250), 0x00FF00u);
  EXPECT_EQ(page.at(400, 10), 0x0000FFu);
  EXPECT_EQ(page.at(400, 6250), 0xFFFF00u);
  for (int margin : {200, 4600}) EXPECT_EQ(page.at(margin, 3000), 0xFFFFFFu);
}

// A plan or a panorama: 40000 dots become 6260, and 1000 of them 156.
TEST_F(DriverStory, APictureMayBeVeryWide) {
  const std::string panorama = write("panorama.png", "");
  const platform::raster::Picture red({40000, 1000}, platform::raster::Format::k24);
  for (int x = 0; x < 40000; ++x) red.pixels().row(0)[3 * x + 2] = std::byte{0xFF};
  for (int y = 1; y < 1000; ++y) std::copy_n(red.pixels().row(0), 3 * 40000, red.pixels().row(y));
  ASSERT_TRUE(savePng(red.pixels(), panorama));
  plugIn("--bytes no");
  EXPECT_THAT(spool("picture Office " + panorama + " --wait"), testing::EndsWith("printed\n"));
  const platform::PrintedPage page = getPage(1);
  for (int end : {0, 6259}) EXPECT_EQ(page.at(2399, end), 0xFF0000u) << end;
  for (int margin : {2300, 2500}) EXPECT_EQ(page.at(margin, 3000), 0xFFFFFFu) << margin;
}

// When that shows, a part of it has been drawn.
TEST_F(DriverStory, APictureThatIsCutOffIsNotPrinted) {
  const std::filesystem::path whole = pictureOf("quarters.jpg");
  const std::string cut = write("cut.jpg", "");
  copy_file(whole, cut, std::filesystem::copy_options::overwrite_existing);
  resize_file(std::filesystem::path(cut), file_size(whole) - 20);
  platform::Program picture = computer().start("spool picture Office " + cut);
  EXPECT_EQ(picture.wait(), 1u);
  EXPECT_EQ(spool("jobs"), "");
}

}  // namespace
}  // namespace kiv
