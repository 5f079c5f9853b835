/*
 * Checks the description of a bitmap in a program's memory and turns it into Pixels that the
 * raster core can read. Dib::read takes over size, format, row order and colours, or refuses;
 * Dib::over then lays them over the rows without copying these.
 */
#include "platform/gui/gdi/Dib.h"

#include <climits>
#include <cstdlib>

#include "platform/base/LastError.h"

namespace platform::gdi {
namespace {

std::optional<raster::Format> formatOf(WORD bits) {
  using raster::Format;
  for (Format format : {Format::k1, Format::k4, Format::k8, Format::k16, Format::k24, Format::k32})
    if (raster::bitsOf(format) == bits) return format;
  return {};
}

/// They follow the header, which may be longer than the one that we know.
std::vector<raster::Colour> coloursOf(const BITMAPINFOHEADER& header) {
  if (header.biBitCount > 8) return {};
  // A count of 0 means the full table, such as 16 colours for 4 bits. Dib::read has already
  // refused larger counts.
  std::vector<raster::Colour> colours(header.biClrUsed ? header.biClrUsed : 1u << header.biBitCount);
  const auto* entry =
      reinterpret_cast<const RGBQUAD*>(reinterpret_cast<const std::byte*>(&header) + header.biSize);
  for (auto& colour : colours) {
    colour = static_cast<raster::Colour>(entry->rgbRed << 16 | entry->rgbGreen << 8 | entry->rgbBlue);
    ++entry;
  }
  return colours;
}

}  // namespace

std::optional<Dib> Dib::read(const BITMAPINFO* info, UINT usage) {
  const auto refused = [](DWORD code) { return fail<std::optional<Dib>>(code); };
  if (!info || usage != DIB_RGB_COLORS || info->bmiHeader.biSize < sizeof(BITMAPINFOHEADER))
    return refused(ERROR_INVALID_PARAMETER);
  const BITMAPINFOHEADER& header = info->bmiHeader;
  const auto format = formatOf(header.biBitCount);
  if (!format || header.biCompression != BI_RGB) return refused(ERROR_NOT_SUPPORTED);
  // In 64 bits, because the smallest int has no positive counterpart.
  const int64_t height = std::abs(int64_t{header.biHeight});
  if (header.biWidth <= 0 || height == 0 || int64_t{header.biWidth} * height > INT_MAX / 4 ||
      (header.biBitCount <= 8 && header.biClrUsed > 1u << header.biBitCount))
    return refused(ERROR_INVALID_PARAMETER);
  // A positive height means that the bottom row comes first.
  return Dib({header.biWidth, static_cast<int>(height)}, *format, header.biHeight > 0, coloursOf(header));
}

raster::Pixels Dib::over(std::byte* rows, int count) const {
  const auto pitch = static_cast<ptrdiff_t>(raster::rowBytes(size_.width, format_));
  const raster::Size size{size_.width, count};
  if (!isBottomUp_) return {rows, pitch, size, format_, colours_};
  // Starts at the last row in memory, which is the top one, and goes backwards: three rows of 8
  // bytes are read at 16, 8 and 0.
  return {rows + pitch * (count - 1), -pitch, size, format_, colours_};
}

}  // namespace platform::gdi
