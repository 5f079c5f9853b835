#pragma once
// What FreeType and libpng do for this room. Linked to them each program would start 2.5 ms later, so they stand
// behind a small library of our own, which lies beside this one and is loaded when it is first needed.

#include <memory>
#include <span>
#include <vector>

#include "platform/gui/raster/Font.h"
#include "platform/gui/raster/Path.h"
#include "platform/gui/raster/Png.h"

namespace platform::raster {

/// A font file in one size. Not for several threads at once, nor are two of them.
class Typeface {
public:
  struct Drawn {
    std::vector<uint8_t> bits;
    Font::Letter letter;
  };
  using Steps = std::vector<Path::Step>;

  virtual ~Typeface() = default;
  virtual Font::Metrics metrics() const = 0;
  virtual Drawn draw(char16_t character) = 0;
  virtual Steps outline(char16_t character) = 0;
};

/// Whatever it throws is a std::runtime_error.
class Loaded {
public:
  /// Loads the library at the first call. Throws when it is not there.
  static const Loaded& library();

  /// Size and angle are those of a FontName.
  virtual std::unique_ptr<Typeface> open(const char* file, int size, int angle) const = 0;
  virtual Typeface::Steps stroke(std::span<const Path::Step> steps, const Path::Stroke& stroke) const = 0;
  /// Pictures of Format::k24, in rows without a gap.
  struct FullColours {
    Size size;
    std::vector<std::byte> bytes;
  };
  /// Of 24 bits a pixel, as they lie there.
  virtual std::vector<std::byte> toPng(const Pixels& pixels) const = 0;
  virtual std::optional<Size> sizeOfPng(std::span<const std::byte> file) const = 0;
  virtual std::optional<FullColours> fromPng(std::span<const std::byte> file, uint64_t mostPixels) const = 0;

protected:
  ~Loaded() = default;
};

}  // namespace platform::raster
