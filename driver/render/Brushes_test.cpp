/*
 * Checks the curve of getGrey at its fixed points, the share of white dots in mixed colours, and
 * how makeBrush tells hatches, patterns and neither apart.
 */
#include "driver/render/Brushes.h"

#include <gtest/gtest.h>
#include <wingdi.h>

#include <bit>
#include <cstring>

namespace kiv {
namespace {

int countWhite(const DotPattern& dots) {
  int white = 0;
  for (const auto& row : dots)
    for (uint8_t byte : row) white += std::popcount(byte);
  return white;
}

TEST(Brushes, MixAsManyDotsAsAColourIsDark) {
  EXPECT_EQ(getGrey(RGB(0, 0, 0)), 0);
  EXPECT_EQ(getGrey(RGB(64, 64, 64)), 54);
  EXPECT_EQ(getGrey(RGB(255, 255, 255)), 255);
  EXPECT_GT(getGrey(RGB(0, 255, 0)), getGrey(RGB(255, 0, 0)));
}

TEST(Brushes, AreMadeOfDots) {
  constexpr ULONG kColour = 0x80000000;
  EXPECT_EQ(countWhite(makeBrush(600, nullptr, nullptr, kColour)->dots), 0);
  EXPECT_EQ(countWhite(makeBrush(600, nullptr, nullptr, kColour | 0xFFFFFF)->dots), 1024);
  // 0x80 becomes grey 109, which leaves 110 of 256 dots white: 440 of 1024, just 4 more than the
  // 436 expected here.
  EXPECT_NEAR(countWhite(makeBrush(600, nullptr, nullptr, kColour | 0x808080)->dots), 1024 * 109 / 256, 4);
  EXPECT_EQ(makeBrush(600, nullptr, nullptr, 3)->code, 515);
  EXPECT_FALSE(makeBrush(600, nullptr, nullptr, 6)) << "no hatch, and no picture either";

  unsigned char rows[8][24];  // a white dot on black
  std::memset(rows, 0, sizeof rows);
  // Three bytes are one pixel of 24 bits, so only the upper left one is white.
  std::memset(rows[0], 0xFF, 3);
  SURFOBJ pattern{};
  pattern.sizlBitmap = {8, 8};
  pattern.iBitmapFormat = BMF_24BPP;
  pattern.pvScan0 = rows;
  pattern.lDelta = sizeof rows[0];
  // 0xFFFF is neither a colour nor a hatch, so the pattern is taken. Its white dot becomes 1, 2 or
  // 4 dots wide.
  for (const auto& [resolution, firstDots] : {std::pair{300, 0x80}, {600, 0xC0}, {1200, 0xF0}})
    EXPECT_EQ(makeBrush(resolution, &pattern, nullptr, 0xFFFF)->deviceDots[0][0], firstDots)
        << "the pattern is as large on paper";
}

}  // namespace
}  // namespace kiv
