/*
 * Asks dladdr which binary holds loadSibling itself, replaces that path's file name with the
 * library's and loads the result, which is never closed, so the function stays valid.
 */
#include "platform/base/Sibling.h"

#include <dlfcn.h>

#include <filesystem>
#include <stdexcept>

namespace platform {

void* loadSibling(const char* library, const char* function) {
  Dl_info self;
  dladdr(reinterpret_cast<void*>(&loadSibling), &self);
  const std::string file = std::filesystem::path(self.dli_fname).replace_filename(library);
  void* loaded = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
  void* found = loaded ? dlsym(loaded, function) : nullptr;
  if (!found) throw std::runtime_error(dlerror());
  return found;
}

}  // namespace platform
