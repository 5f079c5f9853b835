/*
 * Translates between packed rows of pixels and 32-bit colours, so that drawing has to know one
 * layout only. Reading unpacks into a buffer, or points straight into a picture that is 32 bits
 * deep already. Storing packs the colours again and, where pixels are palette entries, looks for
 * the nearest one through a small cache. The overlap test compares ranges of memory, not
 * coordinates, as two pictures can describe the same memory.
 */
#include "platform/gui/raster/Rows.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cstring>
#include <functional>

namespace platform::raster {

/// A number of `kBits` bits in a row of them, the first in the highest bits of its byte.
template <int kBits>
struct Number {
  static constexpr int kInByte = 8 / kBits;
  static constexpr int kMask = (1 << kBits) - 1;

  // With 4 bits, pixel 5 lies in byte 2 with a shift of 0, the lower half; pixel 4 has the upper
  // half, with a shift of 4.
  explicit Number(int x) : byte(x / kInByte), shift((kInByte - 1 - x % kInByte) * kBits) {}
  int get(const uint8_t* row) const { return row[byte] >> shift & kMask; }
  void set(uint8_t* row, int number) const {
    // Clears the old number and leaves its neighbours in the byte alone. The new one must fit into
    // kBits, or it would spill into them.
    row[byte] = static_cast<uint8_t>((row[byte] & ~(kMask << shift)) | number << shift);
  }

  int byte;
  int shift;
};

template <int kBits>
static void readNumbers(const uint8_t* row, int x, std::span<const Colour> colours, std::span<Colour> to) {
  // The table has a place for each number the bits can hold, so none reads past its end. Entries
  // that a short palette lacks come out black.
  std::array<Colour, 1 << kBits> table = {};
  std::copy_n(colours.begin(), std::min(colours.size(), table.size()), table.begin());
  for (Colour& colour : to) colour = table[Number<kBits>(x++).get(row)];
}

/// Which of a pixel's three bytes is blue. Green is in the middle.
static int blueOf(Format format) {
  return format == Format::k24RedFirst ? 2 : 0;
}

static void read(const Pixels& pixels, Point from, std::span<Colour> to) {
  const auto* row = reinterpret_cast<const uint8_t*>(pixels.row(from.y));
  const uint8_t* pixel = row + static_cast<ptrdiff_t>(from.x) * bitsOf(pixels.format) / 8;
  const int blue = blueOf(pixels.format);
  switch (pixels.format) {
    case Format::k1:
      return readNumbers<1>(row, from.x, pixels.colours, to);
    case Format::k4:
      return readNumbers<4>(row, from.x, pixels.colours, to);
    case Format::k8:
      return readNumbers<8>(row, from.x, pixels.colours, to);
    case Format::k16:
      // Five bits a colour; the highest ones fill the gap below, so that white stays white.
      for (Colour& colour : to) {
        const Colour packed = pixel[0] | pixel[1] << 8;
        // Moves each five bits to the top of their byte; the next line repeats their highest three
        // below. A 16 becomes 0x80 and then 0x84, and 0x7FFF becomes 0xF8F8F8 and then 0xFFFFFF.
        const Colour wide = (packed & 0x7C00) << 9 | (packed & 0x3E0) << 6 | (packed & 0x1F) << 3;
        colour = wide | (wide >> 5 & 0x070707);
        pixel += 2;
      }
      return;
    case Format::k24:
    case Format::k24RedFirst:
      for (Colour& colour : to) {
        colour = pixel[blue] | pixel[1] << 8 | pixel[2 - blue] << 16;
        pixel += 3;
      }
      return;
    case Format::k32:
      std::memcpy(to.data(), pixel, to.size_bytes());
      return;
  }
}

const Colour* Rows::read(Point from, int count) {
  // This points into the picture itself, so changes made through edit() are in place before
  // store() is called.
  if (pixels_.format == Format::k32) return reinterpret_cast<const Colour*>(pixels_.row(from.y)) + from.x;
  row_.resize(count);
  raster::read(pixels_, from, row_);
  return row_.data();
}

void Rows::store(Point to, int count, const Colour* colours) {
  auto* row = reinterpret_cast<uint8_t*>(pixels_.row(to.y));
  uint8_t* pixel = row + static_cast<ptrdiff_t>(to.x) * bitsOf(pixels_.format) / 8;
  const Colour* end = colours + count;
  const int blue = blueOf(pixels_.format);
  switch (pixels_.format) {
    case Format::k1:
      for (int x = to.x; colours != end; colours++) Number<1>(x++).set(row, nearest(*colours));
      return;
    case Format::k4:
      for (int x = to.x; colours != end; colours++) Number<4>(x++).set(row, nearest(*colours));
      return;
    case Format::k8:
      for (; colours != end; colours++) *pixel++ = nearest(*colours);
      return;
    case Format::k16:
      for (; colours != end; colours++) {
        // Keeps the highest five bits of each colour, so 0xFFFFFF becomes 0x7FFF. The low byte is
        // written first, as read() takes it.
        const Colour packed = (*colours >> 9 & 0x7C00) | (*colours >> 6 & 0x3E0) | (*colours >> 3 & 0x1F);
        *pixel++ = static_cast<uint8_t>(packed);
        *pixel++ = static_cast<uint8_t>(packed >> 8);
      }
      return;
    case Format::k24:
    case Format::k24RedFirst:
      for (; colours != end; colours++, pixel += 3) {
        pixel[blue] = static_cast<uint8_t>(*colours);
        pixel[1] = static_cast<uint8_t>(*colours >> 8);
        pixel[2 - blue] = static_cast<uint8_t>(*colours >> 16);
      }
      return;
    case Format::k32:
      // After edit() the colours may already lie here, and memcpy() must not copy memory onto
      // itself.
      if (reinterpret_cast<uint8_t*>(const_cast<Colour*>(colours)) != pixel) {
        std::memcpy(pixel, colours, count * sizeof(Colour));
      }
      return;
  }
}

// The sum of the squared differences in red, green and blue. It is at most 3 * 255 * 255 = 195075,
// so an int holds it.
static int distance(Colour one, Colour other) {
  int sum = 0;
  for (int shift : {0, 8, 16}) {
    const int apart = static_cast<int>(one >> shift & 0xFF) - static_cast<int>(other >> shift & 0xFF);
    sum += apart * apart;
  }
  return sum;
}

uint8_t Rows::nearest(Colour colour) {
  // The highest byte must not make equal colours differ. Without it no colour equals the ~0 of an
  // unused place either, so such a place cannot pass for a match.
  colour &= 0xFFFFFF;
  found_.resize(256);
  // The three bytes folded into one give the place: 0x123456 goes to 0x70. Colours that share a
  // place replace each other, which costs a new search but gives no wrong entry.
  Found& found = found_[(colour ^ colour >> 8 ^ colour >> 16) & 0xFF];
  if (found.colour == colour) return found.entry;
  found = {colour, 0};
  int least = INT_MAX;
  const size_t entries = std::min(pixels_.colours.size(), size_t{1} << bitsOf(pixels_.format));
  // An exact match ends the search. Among equally near entries the first wins, and with no palette
  // the result is entry 0.
  for (size_t i = 0; i < entries && least > 0; i++) {
    if (int apart = distance(colour, pixels_.colours[i]); apart < least) {
      least = apart;
      found.entry = static_cast<uint8_t>(i);
    }
  }
  return found.entry;
}

/// Where a part of a picture lies in memory.
static std::pair<const std::byte*, const std::byte*> memoryOf(const Pixels& pixels, const Rect& part) {
  const std::byte* first = pixels.row(part.top);
  const std::byte* last = pixels.row(part.bottom - 1);
  // In a picture stored from the bottom up, the last row has the lowest address.
  if (last < first) std::swap(first, last);
  const int bits = bitsOf(pixels.format);
  // The end is rounded up to a whole byte: with 1 bit a pixel, a right side of 9 ends after byte
  // 2. The range also spans what lies between the rows, so parts side by side can count as
  // overlapping.
  return {first + static_cast<ptrdiff_t>(part.left) * bits / 8,
          last + (static_cast<ptrdiff_t>(part.right) * bits + 7) / 8};
}

bool overlap(const Pixels& one, const Rect& part, const Pixels& other, const Rect& otherPart) {
  const auto [begin, end] = memoryOf(one, part);
  const auto [otherBegin, otherEnd] = memoryOf(other, otherPart);
  // std::less orders pointers into different blocks of memory too, which a plain < does not
  // promise. The ends are exclusive, so ranges that only touch do not overlap.
  return std::less<>()(begin, otherEnd) && std::less<>()(otherBegin, end);
}

Colour Pixels::at(Point point) const {
  Colour colour = 0;
  read(*this, point, {&colour, 1});
  // A 32-bit pixel may carry anything in its highest byte; without it, colours can be compared
  // directly.
  return colour & 0xFFFFFF;
}

// The memory starts zeroed, so a new picture is black or, with a palette, full of entry 0. The
// view in pixels_ refers to the memory and the palette, so both must be set up before it.
Picture::Picture(Size size, Format format, std::vector<Colour> colours)
    : memory_(std::make_unique<std::byte[]>(rowBytes(size.width, format) * size.height)),
      colours_(std::move(colours)),
      pixels_{memory_.get(), static_cast<ptrdiff_t>(rowBytes(size.width, format)), size, format, colours_} {}

}  // namespace platform::raster
