/*
 * Pins both packings to exact bytes, sends mixed rows and bits through packing and back, and gives
 * damaged input to the unpackers, whose result must still have the size asked for.
 */
#include "driver/journal/Packing.h"

#include <gtest/gtest.h>

#include "platform/computer/Bytes.h"

namespace kiv::journal {
namespace {

std::string repeat(const std::string& unit, size_t count) {
  std::string all;
  while (count-- > 0) all += unit;
  return all;
}

std::string pack(std::string_view row) {
  std::string packed;
  packPixels(row, packed);
  return packed;
}

TEST(Packing, DividesWhatIsTooLongForACount) {
  const std::string white = "\xFF\xFF\xFF", red = platform::bytesOf("00 00 FF");
  // BF FF is 3F*100 + FF = 3FFF white pixels, the most that one such count holds; 80 02 brings the
  // other two.
  EXPECT_EQ(pack(repeat(white, 0x4001)), platform::bytesOf("BF FF 80 02"));
  // FF stands for 3F reds, C2 for two more.
  EXPECT_EQ(pack(repeat(red, 0x41)), platform::bytesOf("FF 00 00 FF C2 00 00 FF"));
  // 81 stands for 101-81 = 80 times, FF for two.
  EXPECT_EQ(packBytes(std::string(0x82, 'x')), platform::bytesOf("81 78 FF 78"));
}

TEST(Packing, GivesBackWhatWasPacked) {
  const std::string red = platform::bytesOf("00 00 FF"), white = "\xFF\xFF\xFF", some = "abcabdxyz";
  const std::string row = some + repeat(red, 100) + some + repeat(white, 300) + "las";
  const size_t width = row.size() / 3;
  // The two bytes behind each row are its filling, which unpackPixels has to put back as FF.
  const std::string bits = repeat(row + "\xFF\xFF", 3);
  EXPECT_EQ(unpackPixels(repeat(pack(row), 3), width, row.size() + 2, 3), bits);
  EXPECT_EQ(unpackBytes(packBytes(bits).value(), bits.size()), bits);
}

// Anybody may have written them.
TEST(Packing, NeverGivesMoreOrLessThanThereShouldBe) {
  for (const char* packed :
       {"", "7F 01", "BF FF", "FF 01 02 03", "FF 01", "80", "00 00 00 00 00", "01 01 02 03 FF FF"})
    for (size_t size : {3u, 6u}) {
      EXPECT_EQ(unpackPixels(platform::bytesOf(packed), size / 3, 8, 2).size(), 16u) << packed;
      EXPECT_EQ(unpackBytes(platform::bytesOf(packed), size).size(), size) << packed;
    }
}

}  // namespace
}  // namespace kiv::journal
