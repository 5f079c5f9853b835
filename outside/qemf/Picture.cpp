#include "outside/qemf/Picture.h"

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
  constexpr LONG kMost = 0x7FFF;
  const std::string_view head = record.part(place.header, place.headerSize);
  if (head.size() < sizeof(BITMAPINFOHEADER)) return {};
  Picture picture;
  picture.head_ = align(head);
  const BITMAPINFOHEADER& header = picture.info()->bmiHeader;
  const WORD depth = header.biBitCount;
  const bool hasColours = depth == 1 || depth == 4 || depth == 8;
  const size_t colours = !hasColours ? 0 : header.biClrUsed ? header.biClrUsed : size_t{1} << depth;
  if (header.biSize != sizeof header || header.biPlanes != 1 || header.biCompression != BI_RGB ||
      !(hasColours || depth == 24) || header.biWidth < 1 || header.biWidth > kMost || header.biHeight == 0 ||
      header.biHeight < -kMost || header.biHeight > kMost || colours > size_t{1} << depth ||
      head.size() < sizeof header + colours * sizeof(RGBQUAD))
    return {};
  // Brushes look for the bits right behind the colours, and the driver puts one of no meaning there.
  picture.head_.resize((sizeof header + colours * sizeof(RGBQUAD)) / sizeof(DWORD));

  const auto width = static_cast<size_t>(header.biWidth), rows = static_cast<size_t>(picture.height());
  const size_t rowSize = (width * depth + 31) / 32 * sizeof(DWORD), size = rowSize * rows;
  picture.bits_ = record.part(place.bits, place.bitsSize);
  // The finest page has fewer, and each row takes two bytes at least however white it is.
  constexpr size_t kMostBytes = 400'000'000;
  if (size > kMostBytes || picture.bits_.size() < (depth == 24 ? 2 * rows : size / 64)) return {};
  if (isPacked) {
    picture.own_ = align(depth == 24 ? journal::unpackPixels(picture.bits_, width, rowSize, rows)
                                     : journal::unpackBytes(picture.bits_, size));
  } else if (picture.bits_.size() < size) {
    return {};
  } else if (!isAligned(picture.bits_)) {  // texts before it may have any length
    picture.own_ = align(picture.bits_);
  }
  if (!picture.own_.empty())
    picture.bits_ = {reinterpret_cast<const char*>(picture.own_.data()), picture.own_.size() * sizeof(DWORD)};
  return picture;
}

std::vector<DWORD> Picture::packed() const {
  std::vector<DWORD> whole = head_;
  const std::vector<DWORD> bits = align(bits_);
  whole.insert(whole.end(), bits.begin(), bits.end());
  return whole;
}

}  // namespace kiv
