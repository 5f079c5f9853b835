/*
 * Turns pictures into PNG bytes and back, leaving the coding to the loaded library. Pictures that
 * are not 24 bits a pixel are first copied into a packed buffer, and what is read is copied out of
 * one into a Picture.
 */
#include "platform/gui/raster/Png.h"

#include <unistd.h>

#include <fstream>

#include "platform/gui/raster/Draw.h"
#include "platform/gui/raster/Loaded.h"

namespace platform::raster {

// Points into the picture's bytes, so it is valid only while they live. Rows are not padded: 5
// pixels take 15 bytes, not 16.
static Pixels view(Loaded::FullColours& picture) {
  return {.top = picture.bytes.data(),
          .pitch = ptrdiff_t{3} * picture.size.width,
          .size = picture.size,
          .format = Format::k24};
}

static void copyAll(const Pixels& to, const Pixels& from) {
  copy({to, Region(to.area())}, to.area(), from);
}

std::vector<std::byte> toPng(const Pixels& pixels) {
  if (bitsOf(pixels.format) == 24) return Loaded::library().toPng(pixels);
  Loaded::FullColours picture = {pixels.size,
                                 std::vector<std::byte>(size_t{3} * pixels.size.width * pixels.size.height)};
  copyAll(view(picture), pixels);
  return Loaded::library().toPng(view(picture));
}

std::optional<Size> sizeOfPng(std::span<const std::byte> file) {
  return Loaded::library().sizeOfPng(file);
}

std::optional<Picture> fromPng(std::span<const std::byte> file, uint64_t mostPixels) {
  auto read = Loaded::library().fromPng(file, mostPixels);
  if (!read) return std::nullopt;
  Picture picture(read->size);
  copyAll(picture.pixels(), view(*read));
  return picture;
}

bool savePng(const Pixels& pixels, const std::filesystem::path& file) {
  const std::vector<std::byte> bytes = toPng(pixels);
  // Beside the target, since a rename cannot cross file systems; the process number keeps two
  // programs' files apart.
  const std::filesystem::path fresh = file.string() + "." + std::to_string(getpid());
  std::ofstream out(fresh, std::ios::binary);
  out.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  out.close();
  std::error_code error;
  // Checked after close, because the last bytes may fail only when they are flushed.
  if (out) std::filesystem::rename(fresh, file, error);
  if (out && !error) return true;
  std::filesystem::remove(fresh, error);
  return false;
}

}  // namespace platform::raster
