#include "outside/qemf/Picture.h"

#include <climits>

#include "driver/journal/Packing.h"

namespace kiv {
namespace {

std::vector<DWORD> align(std::string_view bytes) {
  std::vector<DWORD> aligned((bytes.size() + sizeof(DWORD) - 1) / sizeof(DWORD));
  bytes.copy(reinterpret_cast<char*>(aligned.data()), bytes.size());
  return aligned;
}

bool isAligned(std::string_view bytes) {
  return reinterpret_cast<uintptr_t>(bytes.data()) % sizeof(DWORD) == 0;
}

}  // namespace

std::optional<Picture> Picture::read(const Fields& record, const Place& place, bool isPacked) {
  const std::string_view head = record.part(place.header, place.headerSize);
  if (head.size() < sizeof(BITMAPINFOHEADER)) return {};
  Picture picture;
  picture.head_ = align(head);
  const BITMAPINFOHEADER& header = picture.info()->bmiHeader;
  const WORD depth = header.biBitCount;
  const bool hasColours = depth == 1 || depth == 4 || depth == 8;
  const size_t colours = !hasColours ? 0 : header.biClrUsed ? header.biClrUsed : size_t{1} << depth;
  // The most that a bitmap can have: what a program was able to draw is played, however wide a panorama is.
  constexpr int64_t kMostDots = INT_MAX / 4;
  const int64_t dots = header.biWidth * std::abs(int64_t{header.biHeight});
  if (header.biSize != sizeof header || header.biPlanes != 1 || header.biCompression != BI_RGB ||
      !(hasColours || depth == 24) || dots < 1 || dots > kMostDots || colours > size_t{1} << depth ||
      head.size() < sizeof header + colours * sizeof(RGBQUAD))
    return {};
  // Brushes look for the bits right behind the colours, and the driver puts one of no meaning there.
  picture.head_.resize((sizeof header + colours * sizeof(RGBQUAD)) / sizeof(DWORD));

  const auto width = static_cast<size_t>(header.biWidth), rows = static_cast<size_t>(picture.height());
  const size_t rowSize = (width * depth + 31) / 32 * sizeof(DWORD), size = rowSize * rows;
  picture.bits_ = record.part(place.bits, place.bitsSize);
  // A few bytes shall not ask for all memory: two of them are 16383 white dots at most, or 128 bytes of few colours.
  const size_t least = !isPacked ? size : depth == 24 ? 2 * rows * ((width + 0x3FFE) / 0x3FFF) : size / 64;
  if (picture.bits_.size() < least) return {};
  if (isPacked)
    picture.own_ = std::make_unique<const std::string>(
        depth == 24 ? journal::unpackPixels(picture.bits_, width, rowSize, rows)
                    : journal::unpackBytes(picture.bits_, size));
  else if (!isAligned(picture.bits_))  // texts before it may have any length
    picture.own_ = std::make_unique<const std::string>(picture.bits_);
  if (picture.own_) picture.bits_ = *picture.own_;
  return picture;
}

std::vector<DWORD> Picture::packed() const {
  std::vector<DWORD> whole = head_;
  const std::vector<DWORD> bits = align(bits_);
  whole.insert(whole.end(), bits.begin(), bits.end());
  return whole;
}

}  // namespace kiv
