#pragma once
#include <memory>
#include <span>

#include "platform/gui/raster/Pixels.h"

namespace platform {

/// A photo or another picture, read from top to bottom. What is wrong with it is thrown as a sentence for people.
class PictureFile {
public:
  /// JPEG or PNG. The bytes must stay as long as it is read.
  static std::unique_ptr<PictureFile> open(std::span<const std::byte> bytes);
  virtual ~PictureFile() = default;

  virtual raster::Size size() const = 0;
  /// The next rows, at least one until all have been read. They lie there until the next call: so a large photo takes
  /// no more memory than a small one.
  virtual raster::Pixels readRows() = 0;

protected:
  /// Throws for a picture that has too many dots.
  static void checkSize(raster::Size size);
  static constexpr int kRowsAtOnce = 256;
};

}  // namespace platform
