#pragma once
#include <optional>
#include <string>

#include "driver/journal/Bitmap.h"
#include "driver/journal/Output.h"

namespace kiv::journal {

/// A bitmap's bits on their way into a journal, packed when they become fewer. A record begins with its size: so photos
/// are packed twice, once to know.
class StoredBits {
public:
  StoredBits(Bitmap& bitmap, bool mayPack);

  bool isPacked() const { return isPacked_; }
  size_t size() const { return size_; }
  void write(Output& output);

private:
  const std::string& packedRow(size_t place);
  std::optional<size_t> measure();

  Bitmap& bitmap_;
  size_t size_;
  bool isPacked_ = false;
  std::optional<std::string> bytes_;  // of few colours
  std::string row_;
};

}  // namespace kiv::journal
