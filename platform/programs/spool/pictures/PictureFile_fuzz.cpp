#include <cstdlib>
#include <stdexcept>

#include "platform/programs/spool/pictures/PictureFile.h"

// Whatever is taken for a picture has all the rows that it speaks of.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace platform;

  try {
    const auto picture = PictureFile::open(std::as_bytes(std::span(bytes, size)));
    for (int rows = 0; rows < picture->size().height;) {
      const raster::Pixels read = picture->readRows();
      if (read.size.height <= 0 || read.size.width != picture->size().width) abort();
      rows += read.size.height;
      read.at({read.size.width - 1, read.size.height - 1});
    }
  } catch (const std::runtime_error&) {
  }
  return 0;
}
