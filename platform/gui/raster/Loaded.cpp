/*
 * Keeps what one function of the sibling library returns; when loading throws, the next call tries
 * again.
 */
#include "platform/gui/raster/Loaded.h"

#include "platform/base/Sibling.h"

namespace platform::raster {

const Loaded& Loaded::library() {
  static const Loaded* const library =
      reinterpret_cast<const Loaded* (*)()>(loadSibling("libplatform_raster.so", "rasterLibrary"))();
  return *library;
}

}  // namespace platform::raster
