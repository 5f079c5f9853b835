/*
 * Puts FreeType's letters and wide lines and libpng's reading and writing behind the Loaded
 * interface. rasterLibrary hands out a single instance, which has no state of its own. A PNG that
 * cannot be written is an exception, whereas one that cannot be read is an empty result. Pictures
 * that are read come out with three bytes a pixel, blue first, whether or not the file has
 * transparency.
 */
#include <png.h>

#include <cstdio>
#include <cstdlib>

#include "platform/gui/raster/loaded/Letters.h"
#include "platform/gui/raster/loaded/Stroker.h"

namespace platform::raster {
namespace {

class Library final : public Loaded {
public:
  std::unique_ptr<Typeface> open(const char* file, int size, int angle) const override {
    return openTypeface(file, size, angle);
  }

  Typeface::Steps stroke(std::span<const Path::Step> steps, const Path::Stroke& stroke) const override {
    return outlineOf(steps, stroke);
  }

  // A printed page has 90 MB, so it is neither copied nor is there a buffer for the worst case.
  std::vector<std::byte> toPng(const Pixels& pixels) const override {
    png_image image = describe(pixels.size);
    if (pixels.format == Format::k24RedFirst) image.format = PNG_FORMAT_RGB;
    // libpng wants the lowest address of the buffer and takes a negative pitch to mean that the
    // rows run upwards. With such a pitch the last row is the one that lies lowest in memory.
    const std::byte* lowest = pixels.pitch < 0 ? pixels.row(pixels.size.height - 1) : pixels.top;
    char* bytes = nullptr;
    size_t size = 0;
    FILE* file = open_memstream(&bytes, &size);
    const bool isWritten = file && png_image_write_to_stdio(&image, file, false, lowest,
                                                            static_cast<png_int_32>(pixels.pitch), nullptr);
    // fclose comes before isWritten so that the stream is closed even after a failed write. Only
    // closing it makes `bytes` and `size` final.
    const bool isWhole = file && std::fclose(file) == 0 && isWritten;
    // The stream's buffer comes from malloc and belongs to the caller; it is owned before the
    // throw below.
    const std::unique_ptr<char, decltype(&std::free)> owner(bytes, &std::free);
    if (!isWhole) throw std::runtime_error(std::string("no PNG can be made: ") + image.message);
    return {reinterpret_cast<std::byte*>(bytes), reinterpret_cast<std::byte*>(bytes) + size};
  }

  std::optional<Size> sizeOfPng(std::span<const std::byte> file) const override {
    png_image image = describe({});
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return std::nullopt;
    // Only the header has been read. This gives back libpng's reading state but leaves width and
    // height in place.
    png_image_free(&image);
    return Size{static_cast<int>(image.width), static_cast<int>(image.height)};
  }

  std::optional<FullColours> fromPng(std::span<const std::byte> file, uint64_t mostPixels) const override {
    png_image image = describe({});
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return std::nullopt;
    // Checked before memory is taken for the pixels. The product needs 64 bits: 65536 by 65536
    // would be 0 in 32.
    if (uint64_t{image.width} * image.height > mostPixels) {
      png_image_free(&image);
      return std::nullopt;
    }
    // Beginning to read has replaced the format with the file's own, so it must be asked before
    // the next line sets the wanted one.
    const bool isTransparent = image.format & PNG_FORMAT_FLAG_ALPHA;
    image.format = isTransparent ? PNG_FORMAT_BGRA : kFormat;
    image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // where the file does not say which colours they are
    FullColours picture = {{static_cast<int>(image.width), static_cast<int>(image.height)}, {}};
    picture.bytes.resize(PNG_IMAGE_SIZE(image));
    // A row stride of 0 means rows without gaps. libpng frees its state here whether or not this
    // succeeds.
    if (!png_image_finish_read(&image, nullptr, picture.bytes.data(), 0, nullptr)) return std::nullopt;
    if (isTransparent) layOnWhite(picture.bytes);
    return picture;
  }

private:
  static constexpr int kFormat = PNG_FORMAT_BGR;

  /// As screens show it. libpng would mix light, not numbers: letters on a transparent ground became thin.
  static void layOnWhite(std::vector<std::byte>& pixels) {
    constexpr unsigned kWhite = 255;
    const size_t count = pixels.size() / 4;
    // Done in place: pixel i is written at 3 * i, never beyond where it is read at 4 * i, and its
    // opacity is fetched before any of its colours is written.
    for (size_t i = 0; i < count; ++i) {
      const auto opacity = std::to_integer<unsigned>(pixels[4 * i + 3]);
      for (size_t colour = 0; colour < 3; ++colour) {
        const auto own = std::to_integer<unsigned>(pixels[4 * i + colour]);
        // Half of 255 is added to round: black at opacity 128 gives (0 + 32385 + 127) / 255 = 127.
        pixels[3 * i + colour] =
            static_cast<std::byte>((own * opacity + kWhite * (kWhite - opacity) + kWhite / 2) / kWhite);
      }
    }
    pixels.resize(3 * count);
  }

  static png_image describe(Size size) {
    // Zeroed, as libpng requires of an image it has not seen yet.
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
