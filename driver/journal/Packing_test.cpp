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

TEST(Packing, DividesWhatIsTooLongForACount) {
  const std::string white = "\xFF\xFF\xFF", red = platform::bytesOf("00 00 FF");
  EXPECT_EQ(packPixels(repeat(white, 0x4001), 0x4001, 3 * 0x4001), platform::bytesOf("BF FF 80 02"));
  EXPECT_EQ(packPixels(repeat(red, 0x41), 0x41, 3 * 0x41), platform::bytesOf("FF 00 00 FF C2 00 00 FF"));
  EXPECT_EQ(packBytes(std::string(0x82, 'x')), platform::bytesOf("81 78 FF 78"));
}

}  // namespace
}  // namespace kiv::journal
