#pragma once
#include <cstddef>
#include <memory>
#include <span>
#include <vector>

#include "platform/base/Inner.h"
#include "platform/gui/raster/Shapes.h"

namespace platform::raster {

/// How a pixel lies in memory. Those below 16 bits are numbers in a colour table, the leftmost pixel in the highest
/// bits. The others hold blue in their lowest bits, but for k24RedFirst; k16 has five bits for each colour.
enum class Format : uint8_t { k1, k4, k8, k16, k24, k24RedFirst, k32 };

constexpr int bitsOf(Format format) {
  constexpr int kBits[] = {1, 4, 8, 16, 24, 24, 32};
  return kBits[static_cast<int>(format)];
}

/// Where a picture lies, without owning it: copied freely, valid as long as the memory and the colour table are.
struct Pixels {
  std::byte* top = nullptr;
  /// From a row to the one below it, in bytes. Negative when the picture is stored from the bottom up.
  ptrdiff_t pitch = 0;
  Size size;
  Format format = Format::k32;
  /// What the numbers mean. A number beyond the end of the table is black.
  std::span<const Colour> colours = {};

  std::byte* row(int y) const { return top + y * pitch; }
  Rect area() const { return {0, 0, size.width, size.height}; }
  /// The pixel's colour, through the table where there is one. The point must lie in the picture.
  PLATFORM_INNER Colour at(Point point) const;
};

/// Bytes in a row whose length is a multiple of four, as packed bitmaps have them.
constexpr size_t rowBytes(int width, Format format) {
  return (static_cast<size_t>(width) * bitsOf(format) + 31) / 32 * 4;
}

/// A picture with memory of its own, from the top down. All bytes are 0 at first.
class PLATFORM_INNER Picture {
public:
  explicit Picture(Size size, Format format = Format::k32, std::vector<Colour> colours = {});

  const Pixels& pixels() const { return pixels_; }
  Colour at(Point point) const { return pixels_.at(point); }

private:
  std::unique_ptr<std::byte[]> memory_;
  std::vector<Colour> colours_;
  Pixels pixels_;
};

}  // namespace platform::raster
