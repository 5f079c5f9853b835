#include "platform/programs/spool/pictures/PictureFile.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <fstream>

#include "platform/computer/Bytes.h"
#include "platform/computer/Computer.h"

namespace platform {
namespace {

/// Red and green over blue and yellow, or greys that are as bright, in 48 x 32 dots.
std::string contentOf(const std::string& name) {
  std::ifstream file(Computer::built("files/pictures/" + name), std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

std::string whyNot(const std::string& bytes) {
  try {
    const auto picture = PictureFile::open(std::as_bytes(std::span(bytes)));
    for (int rows = 0; rows < picture->size().height;) rows += picture->readRows().size.height;
  } catch (const std::runtime_error& error) {
    return error.what();
  }
  return "";
}

TEST(PictureFile, ReadsAllKinds) {
  constexpr struct {
    const char* name;
    bool isGrey;
  } kFiles[] = {{"quarters.jpg", false}, {"progressive.jpg", false}, {"quarters.png", false},
                {"grey.jpg", true},      {"deep.png", true},         {"profile.png", true}};
  for (const auto& [name, isGrey] : kFiles) {
    const std::string bytes = contentOf(name);
    const auto picture = PictureFile::open(std::as_bytes(std::span(bytes)));
    ASSERT_EQ(picture->size(), (raster::Size{48, 32})) << name;
    const raster::Pixels rows = picture->readRows();
    ASSERT_EQ(rows.size, picture->size()) << name;
    const auto expect = [&, isGrey = isGrey](raster::Point point, raster::Colour colour, int grey) {
      for (int shift : {0, 8, 16}) {
        const int wanted = isGrey ? grey : static_cast<int>(colour >> shift & 0xFF);
        EXPECT_NEAR(static_cast<int>(rows.at(point) >> shift & 0xFF), wanted, 12) << name << shift;
      }
    };
    expect({4, 4}, 0xFF0000, 54);
    expect({43, 4}, 0x00FF00, 182);
    expect({4, 27}, 0x0000FF, 18);
    expect({43, 27}, 0xFFFF00, 237);
  }
}

// Black, half of it and all. A grey that is lighter than on the screen would make thin letters fade.
TEST(PictureFile, LaysTransparentOnesOnWhite) {
  const std::string bytes = contentOf("transparent.png");
  const auto picture = PictureFile::open(std::as_bytes(std::span(bytes)));
  const raster::Pixels row = picture->readRows();
  EXPECT_EQ(row.at({0, 0}), raster::Colour{0x7F7F7F});
  EXPECT_EQ(row.at({1, 0}), raster::Colour{0});
}

TEST(PictureFile, SaysWhyNot) {
  for (const char* name : {"quarters.jpg", "progressive.jpg", "quarters.png"}) {
    const std::string whole = contentOf(name);
    EXPECT_EQ(whyNot(whole), "") << name;
    EXPECT_THAT(whyNot(whole.substr(0, whole.size() - 20)), testing::HasSubstr("cut off")) << name;
  }
  EXPECT_THAT(whyNot(contentOf("cmyk.jpg")), testing::HasSubstr("CMYK"));
  EXPECT_THAT(whyNot("\xFF\xD8\xFFno picture"), testing::HasSubstr("cannot be read"));
  EXPECT_THAT(whyNot(""), testing::HasSubstr("cannot be read"));

  std::string large = contentOf("quarters.jpg");
  const size_t height = large.find("\xFF\xC0") + 5;  // then the width, both of 16 bits
  large.replace(height, 4, "\x21\x40\x1F\x40");
  EXPECT_THAT(whyNot(large), testing::HasSubstr("64 million dots"));
  large = contentOf("quarters.png");  // its head ends with a check sum
  large.replace(16, 17, bytesOf("00 00 1F 40 00 00 1F 41 08 02 00 00 00 42 CF E9 06"));
  EXPECT_THAT(whyNot(large), testing::HasSubstr("64 million dots"));
}

}  // namespace
}  // namespace platform
