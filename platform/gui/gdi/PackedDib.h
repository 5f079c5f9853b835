#pragma once
#include <string_view>

#include "platform/gui/gdi/Dib.h"

namespace platform::gdi {

/// A picture as a module's resources have it: header, colours and rows in one piece. An icon's header counts its height
/// twice, for a mask follows: one bit a pixel, 1 where what lies behind the icon shows.
class PLATFORM_INNER PackedDib {
public:
  /// Nothing, with the last error, for damaged ones. The bytes must stay, at a multiple of 4.
  static std::optional<PackedDib> read(std::string_view bytes, bool hasMask = false);

  raster::Pixels pixels() const { return dib_.over(rows_); }
  /// Black where the icon is, white elsewhere.
  raster::Pixels mask() const;
  /// Header and colours, to be changed at will.
  BITMAPINFO* info() { return reinterpret_cast<BITMAPINFO*>(head_.data()); }

private:
  PackedDib(std::vector<std::byte> head, Dib dib, std::byte* rows)
      : head_(std::move(head)), dib_(std::move(dib)), rows_(rows) {}

  std::vector<std::byte> head_;
  Dib dib_;
  std::byte* rows_;  // only to be read
};

}  // namespace platform::gdi
