#include <cstdlib>

#include "platform/gui/raster/Png.h"

// Whatever is taken for a picture must be the same picture when it is written and read again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace platform::raster;

  const std::optional<Picture> picture = fromPng(std::as_bytes(std::span(bytes, size)));
  if (!picture) return 0;
  const std::optional<Picture> again = fromPng(toPng(picture->pixels()));
  if (!again || again->pixels().size != picture->pixels().size) abort();
  const Size all = picture->pixels().size;
  for (int y = 0; y < all.height; y++) {
    for (int x = 0; x < all.width; x++) {
      if (picture->at({x, y}) != again->at({x, y})) abort();
    }
  }
  return 0;
}
