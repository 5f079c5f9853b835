#include "ui/scan/image/Image.h"

#include <climits>
#include <cstdlib>
#include <cstring>

#include "framework/base/Exception.h"
#include "ui/scan/ScanResults.h"

namespace kiv {
namespace {

/// A page of 600 dpi has 100 MB; at 19200 dpi the machine would stand still.
constexpr uint64_t kMostBytes = 1 << 30;

int countColours(WORD bitCount) {
  return bitCount == 1 ? 2 : bitCount == 8 ? 256 : bitCount == 24 ? 0 : -1;
}

uint64_t sizeOfRow(LONG width, WORD bitCount) {
  return (static_cast<uint64_t>(std::abs(int64_t{width})) * bitCount + 31) / 32 * 4;
}

}  // namespace

Image Image::make(int width, int height, int bitCount) {
  const int colours = countColours(static_cast<WORD>(bitCount));
  const uint64_t rows = sizeOfRow(width, static_cast<WORD>(bitCount)) * static_cast<uint64_t>(height);

  const size_t head = sizeof(BITMAPINFOHEADER) + sizeof(RGBQUAD) * static_cast<size_t>(colours);
  const bool isPossible = width > 0 && height > 0 && rows <= kMostBytes;
  Image image(isPossible ? GlobalAlloc(GMEM_MOVEABLE, head + rows) : nullptr);
  if (!image) throw Exception("Image::make()", SCANCORE_NOTENOUGHMEMORY);
  auto* block = static_cast<BYTE*>(GlobalLock(image.get()));
  const BITMAPINFOHEADER header{.biSize = sizeof(BITMAPINFOHEADER),
                                .biWidth = width,
                                .biHeight = height,
                                .biPlanes = 1,
                                .biBitCount = static_cast<WORD>(bitCount),
                                .biCompression = BI_RGB,
                                .biSizeImage = static_cast<DWORD>(rows),
                                .biXPelsPerMeter = 0,
                                .biYPelsPerMeter = 0,
                                .biClrUsed = 0,
                                .biClrImportant = 0};
  std::memcpy(block, &header, sizeof header);
  for (int i = 0; i < colours; ++i) {
    const auto level = static_cast<BYTE>(i * 255 / (colours - 1));
    const RGBQUAD grey{level, level, level, 0};
    std::memcpy(block + sizeof header + sizeof grey * static_cast<size_t>(i), &grey, sizeof grey);
  }
  std::memset(block + head, 0xFF, rows);
  GlobalUnlock(image.get());
  return image;
}

ImageView::ImageView(HGLOBAL image)
    : image_(image),
      block_(static_cast<BYTE*>(image ? GlobalLock(image) : nullptr), image ? GlobalSize(image) : 0) {}

int ImageView::colourCount() const {
  return countColours(header().biBitCount);
}

size_t ImageView::rowSize() const {
  return sizeOfRow(header().biWidth, header().biBitCount);
}

bool ImageView::isWhole() const {
  return isKnown() && header().biWidth > 0 && header().biHeight != 0 && header().biHeight != INT_MIN &&
         block_.size() >= headSize() &&
         (block_.size() - headSize()) / rowSize() >= static_cast<size_t>(height());
}

RGBQUAD ImageView::pixel(int x, int y) const {
  const BYTE* bytes = row(y);
  switch (header().biBitCount) {
    case 1:
      return colours()[bytes[x / 8] >> (7 - x % 8) & 1];
    case 8:
      return colours()[bytes[x]];
    default:
      return {bytes[3 * x], bytes[3 * x + 1], bytes[3 * x + 2], 0};
  }
}

}  // namespace kiv
