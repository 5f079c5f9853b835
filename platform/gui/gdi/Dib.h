#pragma once
#include <optional>
#include <utility>
#include <vector>

#include "platform/gui/raster/Pixels.h"
#include "platform/include/wingdi.h"

namespace platform::gdi {

/// How a device-independent picture lies in memory:
///
///   BITMAPINFOHEADER   colours of 4 bytes, for 1, 4 and 8 bits a pixel   rows of whole DWORDs, the lowest one first
///                                                                         unless the height is negative
class Dib {
public:
  /// Nothing, with the last error, for forms that are not built and sizes that cannot be.
  static std::optional<Dib> read(const BITMAPINFO* info, UINT usage);

  raster::Size size() const { return size_; }
  raster::Format format() const { return format_; }
  bool isBottomUp() const { return isBottomUp_; }
  const std::vector<raster::Colour>& colours() const { return colours_; }
  size_t bytes() const { return raster::rowBytes(size_.width, format_) * size_.height; }

  /// The picture with its rows there, or with `count` of them. Its colours stay in this object.
  raster::Pixels over(std::byte* rows) const { return over(rows, size_.height); }
  raster::Pixels over(std::byte* rows, int count) const;

private:
  Dib(raster::Size size, raster::Format format, bool isBottomUp, std::vector<raster::Colour> colours)
      : size_(size), format_(format), isBottomUp_(isBottomUp), colours_(std::move(colours)) {}

  raster::Size size_;
  raster::Format format_;
  bool isBottomUp_;
  std::vector<raster::Colour> colours_;
};

}  // namespace platform::gdi
