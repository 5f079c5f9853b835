#include "driver/render/Brushes.h"

#include <gtest/gtest.h>
#include <wingdi.h>

#include <bit>
#include <cstring>

#include "platform/gui/printing/Objects.h"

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

/// By the driver's own way back from the system's object.
const RealizedBrush& realize(platform::printing::BrushObject& brush, int resolution, SURFOBJ* pattern,
                             ULONG hatch) {
  EXPECT_TRUE(realizeBrush(resolution, &brush, pattern, nullptr, hatch));
  return *static_cast<const RealizedBrush*>(brush.pvRbrush);
}

TEST(Brushes, AreMadeOfDots) {
  constexpr ULONG kColour = 0x80000000;
  platform::printing::BrushObject brush({}, nullptr, nullptr);
  EXPECT_EQ(countWhite(realize(brush, 600, nullptr, kColour).dots), 0);
  EXPECT_EQ(countWhite(realize(brush, 600, nullptr, kColour | 0xFFFFFF).dots), 1024);
  EXPECT_NEAR(countWhite(realize(brush, 600, nullptr, kColour | 0x808080).dots), 1024 * 109 / 256, 4);
  EXPECT_EQ(realize(brush, 600, nullptr, 3).code, 515);
  EXPECT_FALSE(realizeBrush(600, &brush, nullptr, nullptr, 6)) << "no hatch, and no picture either";

  unsigned char rows[8][24];  // a white dot on black
  std::memset(rows, 0, sizeof rows);
  std::memset(rows[0], 0xFF, 3);
  SURFOBJ pattern{};
  pattern.sizlBitmap = {8, 8};
  pattern.iBitmapFormat = BMF_24BPP;
  pattern.pvScan0 = rows;
  pattern.lDelta = sizeof rows[0];
  for (const auto& [resolution, firstDots] : {std::pair{300, 0x80}, {600, 0xC0}, {1200, 0xF0}})
    EXPECT_EQ(realize(brush, resolution, &pattern, 0xFFFF).deviceDots[0][0], firstDots)
        << "the pattern is as large on paper";
}

}  // namespace
}  // namespace kiv
