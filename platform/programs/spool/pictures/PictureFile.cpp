#include "platform/programs/spool/pictures/PictureFile.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "platform/gui/raster/Png.h"
#include "platform/programs/spool/pictures/JpegFile.h"

namespace platform {
namespace {

class PngFile : public PictureFile {
public:
  explicit PngFile(std::span<const std::byte> bytes) {
    checkSize(raster::sizeOfPng(bytes).value_or(raster::Size{}));
    picture_ = raster::fromPng(bytes);
    if (!picture_) throw std::runtime_error("the picture cannot be read: it is cut off or damaged");
  }

  raster::Size size() const override { return picture_->pixels().size; }
  raster::Pixels readRows() override {
    raster::Pixels rows = picture_->pixels();
    rows.top = rows.row(next_);
    rows.size.height = std::min(kRowsAtOnce, rows.size.height - next_);
    next_ += rows.size.height;
    return rows;
  }

private:
  std::optional<raster::Picture> picture_;
  int next_ = 0;
};

}  // namespace

void PictureFile::checkSize(raster::Size size) {
  constexpr uint64_t kMost = raster::kMostPixels, kMillion = 1'000'000;
  if (uint64_t(size.width) * uint64_t(size.height) > kMost)
    throw std::runtime_error("the picture is too large: it has more than " +
                             std::to_string(kMost / kMillion) + " million dots. Save it smaller");
}

std::unique_ptr<PictureFile> PictureFile::open(std::span<const std::byte> bytes) {
  constexpr std::byte kPng{0x89};
  if (!bytes.empty() && bytes.front() == kPng) return std::make_unique<PngFile>(bytes);
  return std::make_unique<JpegFile>(bytes);
}

}  // namespace platform
