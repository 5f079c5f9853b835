#include "platform/gui/raster/Loaded.h"

#include <dlfcn.h>

#include <filesystem>
#include <stdexcept>

namespace platform::raster {

static const Loaded* load() {
  Dl_info self;
  dladdr(reinterpret_cast<void*>(&load), &self);
  const std::string file = std::filesystem::path(self.dli_fname).replace_filename("libplatform_raster.so");
  void* library = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
  if (!library) throw std::runtime_error(std::string("letters and pictures need ") + dlerror());
  return reinterpret_cast<const Loaded* (*)()>(dlsym(library, "rasterLibrary"))();
}

const Loaded& Loaded::library() {
  static const Loaded* const library = load();
  return *library;
}

}  // namespace platform::raster
