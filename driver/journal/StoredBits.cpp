/*
 * The constructor settles the packing and the size, and write must then give exactly that many
 * bytes: measure and write go through the same packedRow, while bits of fewer colours are packed
 * whole and kept in bytes_.
 */
#include "driver/journal/StoredBits.h"

#include "driver/journal/Packing.h"

namespace kiv::journal {

StoredBits::StoredBits(Bitmap& bitmap, bool mayPack) : bitmap_(bitmap), size_(bitmap.size()) {
  if (!mayPack) return;
  if (bitmap.bitCount() == 24) {
    const std::optional<size_t> size = measure();
    isPacked_ = size.has_value();
    size_ = size.value_or(size_);
  } else if ((bytes_ = packBytes(bitmap.allRows()))) {
    isPacked_ = true;
    size_ = bytes_->size();
  }
}

// The reference holds until the next call, which uses row_ again.
const std::string& StoredBits::packedRow(size_t place) {
  const size_t pixels = static_cast<size_t>(bitmap_.filledWidth()) * 3;
  row_.clear();
  packPixels(std::string_view(bitmap_.row(place)).substr(0, pixels), row_);
  return row_;
}

/// Nothing when they stay as they are.
std::optional<size_t> StoredBits::measure() {
  constexpr size_t kWorthIt = 4;
  size_t size = 0;
  for (size_t i = 0; i < bitmap_.rowCount(); ++i) {
    size += packedRow(i).size();
    // Of 1000 bytes, 996 packed ones are accepted and 997 are not. Asked after each row, so a
    // hopeless bitmap is given up early.
    if (size + kWorthIt > bitmap_.size()) return {};
  }
  return size;
}

void StoredBits::write(Output& output) {
  if (bytes_) return output.add(*bytes_);
  for (size_t i = 0; i < bitmap_.rowCount(); ++i) output.add(isPacked_ ? packedRow(i) : bitmap_.row(i));
}

}  // namespace kiv::journal
