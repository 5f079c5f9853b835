#pragma once
#include <vector>

#include "platform/programs/spool/pictures/PictureFile.h"

namespace platform {

class JpegFile : public PictureFile {
public:
  explicit JpegFile(std::span<const std::byte> bytes);
  ~JpegFile() override;

  raster::Size size() const override { return size_; }
  raster::Pixels readRows() override;

private:
  class Decoder;
  const std::unique_ptr<Decoder> decoder_;
  raster::Size size_;
  std::vector<std::byte> rows_;
};

}  // namespace platform
