#include <png.h>

#include "platform/gui/raster/loaded/Letters.h"
#include "platform/gui/raster/loaded/Stroker.h"

namespace platform::raster {
namespace {

class Library final : public Loaded {
public:
  std::unique_ptr<Typeface> open(const char* file, int size) const override {
    return openTypeface(file, size);
  }

  Typeface::Steps stroke(std::span<const Path::Step> steps, const Path::Stroke& stroke) const override {
    return outlineOf(steps, stroke);
  }

  std::vector<std::byte> toPng(const FullColours& picture) const override {
    png_image image = describe(picture.size);
    std::vector<std::byte> file(PNG_IMAGE_PNG_SIZE_MAX(image));
    png_alloc_size_t size = file.size();
    if (!png_image_write_to_memory(&image, file.data(), &size, false, picture.bytes.data(), 0, nullptr)) {
      throw std::runtime_error(std::string("no PNG can be made: ") + image.message);
    }
    file.resize(size);
    return file;
  }

  std::optional<FullColours> fromPng(std::span<const std::byte> file) const override {
    png_image image = describe({});
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return std::nullopt;
    if (uint64_t{image.width} * image.height > kMostPixels) {
      png_image_free(&image);
      return std::nullopt;
    }
    image.format = kFormat;
    FullColours picture = {{static_cast<int>(image.width), static_cast<int>(image.height)}, {}};
    picture.bytes.resize(PNG_IMAGE_SIZE(image));
    const png_color white = {255, 255, 255};
    if (!png_image_finish_read(&image, &white, picture.bytes.data(), 0, nullptr)) return std::nullopt;
    return picture;
  }

private:
  static constexpr int kFormat = PNG_FORMAT_BGR;

  static png_image describe(Size size) {
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    image.format = kFormat;
    image.flags = PNG_IMAGE_FLAG_FAST;
    image.width = size.width;
    image.height = size.height;
    return image;
  }
};

}  // namespace

extern "C" PLATFORM_INNER const Loaded* rasterLibrary() {
  static const Library library;
  return &library;
}

}  // namespace platform::raster
