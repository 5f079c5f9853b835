#include "driver/journal/Packing.h"

#include <algorithm>
#include <cstring>

namespace kiv::journal {
namespace {

/// Whether the unit there is followed by one like it.
template <size_t kUnit>
bool isRepeated(std::string_view units, size_t at) {
  return at + 2 * kUnit <= units.size() && std::memcmp(&units[at], &units[at + kUnit], kUnit) == 0;
}
/// How many units are the same as the first, or how many differ from the one behind them.
template <size_t kUnit>
size_t countSame(std::string_view units) {
  size_t end = 0;
  while (isRepeated<kUnit>(units, end)) end += kUnit;
  return end / kUnit + 1;
}
template <size_t kUnit>
size_t countDifferent(std::string_view units, size_t most) {
  units = units.substr(0, (most + 1) * kUnit);
  size_t end = kUnit;
  while (end < units.size() && end < most * kUnit && !isRepeated<kUnit>(units, end)) end += kUnit;
  return end / kUnit;
}

}  // namespace

void packPixels(std::string_view row, std::string& packed) {
  constexpr size_t kPixel = 3, kMostWhite = 0x3FFF, kMostSame = 0x3F, kMostDifferent = 0x7F;
  while (!row.empty()) {
    const std::string_view pixel = row.substr(0, kPixel);
    const bool isWhite = pixel == "\xFF\xFF\xFF";
    size_t count = countSame<kPixel>(row.substr(0, (isWhite ? kMostWhite : kMostSame) * kPixel));
    if (count == 1) {
      count = countDifferent<kPixel>(row, kMostDifferent);
      packed += static_cast<char>(count);
      packed += row.substr(0, count * kPixel);
    } else if (isWhite) {
      packed += static_cast<char>(0x80 + (count >> 8));
      packed += static_cast<char>(count);
    } else {
      packed += static_cast<char>(0xC0 + count);
      packed += pixel;
    }
    row.remove_prefix(count * kPixel);
  }
}

std::optional<std::string> packBytes(std::string_view bits) {
  constexpr size_t kMost = 0x80;
  const size_t room = bits.size();
  std::string packed;
  packed.reserve(room);
  while (!bits.empty()) {
    size_t count = countSame<1>(bits.substr(0, kMost));
    if (count > 1) {
      packed += static_cast<char>(257 - count);
      packed += bits[0];
    } else {
      count = countDifferent<1>(bits, kMost);
      packed += static_cast<char>(count - 1);
      packed += bits.substr(0, count);
    }
    bits.remove_prefix(count);
    if (packed.size() + 2 > room) return {};
  }
  return packed;
}

namespace {

/// Takes so many bytes from what is packed, or those that are left.
std::string_view take(std::string_view& packed, size_t size) {
  const std::string_view taken = packed.substr(0, size);
  packed.remove_prefix(taken.size());
  return taken;
}
size_t takeByte(std::string_view& packed) {
  const std::string_view byte = take(packed, 1);
  return byte.empty() ? 0 : static_cast<unsigned char>(byte[0]);
}

/// Puts the unit there, so many times or as often as there is room.
size_t repeat(std::string& bits, size_t at, size_t end, std::string_view unit, size_t count) {
  for (; count > 0 && !unit.empty() && at + unit.size() <= end; --count, at += unit.size())
    bits.replace(at, unit.size(), unit);
  return at;
}

}  // namespace

std::string unpackPixels(std::string_view packed, size_t width, size_t rowSize, size_t rows) {
  std::string bits(rowSize * rows, '\xFF');
  for (size_t row = 0; row < bits.size(); row += rowSize) {
    const size_t end = row + width * 3;
    for (size_t at = row; at < end && !packed.empty();) {
      const size_t code = takeByte(packed);
      if (code < 0x80)
        at = repeat(bits, at, end, take(packed, std::min(code * 3, end - at)), 1);
      else if (code < 0xC0)
        at += ((code - 0x80) << 8 | takeByte(packed)) * 3;
      else
        at = repeat(bits, at, end, take(packed, 3), code - 0xC0);
    }
  }
  return bits;
}

std::string unpackBytes(std::string_view packed, size_t size) {
  std::string bits(size, '\xFF');
  for (size_t at = 0; at < size && !packed.empty();) {
    const size_t code = takeByte(packed);
    if (code < 0x80)
      at = repeat(bits, at, size, take(packed, std::min(code + 1, size - at)), 1);
    else if (code > 0x80)
      at = repeat(bits, at, size, take(packed, 1), 257 - code);
  }
  return bits;
}

}  // namespace kiv::journal
