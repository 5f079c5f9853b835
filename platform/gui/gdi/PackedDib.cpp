/*
 * Splits one block of bytes into a copy of its head, which may be changed, and a pointer to the
 * rows, which stay where they are. The sizes are checked before that pointer is kept, and the mask
 * is found right behind the rows.
 */
#include "platform/gui/gdi/PackedDib.h"

#include <cstring>

#include "platform/base/LastError.h"

namespace platform::gdi {

static constexpr raster::Colour kMaskColours[] = {0x000000, 0xFFFFFF};

std::optional<PackedDib> PackedDib::read(std::string_view bytes, bool hasMask) {
  const auto damaged = [] { return fail<std::optional<PackedDib>>(ERROR_INVALID_DATA); };
  BITMAPINFOHEADER header;
  if (bytes.size() < sizeof header) return damaged();
  std::memcpy(&header, bytes.data(), sizeof header);
  // Without biClrUsed, 4 bits a pixel mean 16 colours. Counted in 64 bits, a huge biClrUsed cannot
  // wrap round and pass the check below.
  const uint64_t colours = header.biClrUsed         ? header.biClrUsed
                           : header.biBitCount <= 8 ? 1u << header.biBitCount
                                                    : 0;
  const uint64_t start = header.biSize + colours * sizeof(RGBQUAD);
  if (header.biSize < sizeof header || start > bytes.size()) return damaged();
  if (hasMask) header.biHeight /= 2;

  auto* first = reinterpret_cast<std::byte*>(const_cast<char*>(bytes.data()));
  std::vector<std::byte> head(first, first + start);
  // The copied head still has an icon's doubled height, and Dib reads it from there.
  std::memcpy(head.data(), &header, sizeof header);
  auto dib = Dib::read(reinterpret_cast<const BITMAPINFO*>(head.data()), DIB_RGB_COLORS);
  if (!dib) return {};
  const size_t mask =
      hasMask ? raster::rowBytes(dib->size().width, raster::Format::k1) * dib->size().height : 0;
  if (dib->bytes() + mask > bytes.size() - start) return damaged();
  return PackedDib(std::move(head), std::move(*dib), first + start);
}

raster::Pixels PackedDib::mask() const {
  const auto pitch = static_cast<ptrdiff_t>(raster::rowBytes(dib_.size().width, raster::Format::k1));
  std::byte* lowest = rows_ + dib_.bytes();
  // The top row is the last in memory: of 32 rows it begins 31 pitches on, and the negative pitch
  // leads back.
  return {lowest + pitch * (dib_.size().height - 1), -pitch, dib_.size(), raster::Format::k1, kMaskColours};
}

}  // namespace platform::gdi
