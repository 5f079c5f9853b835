#include "platform/modules/Image.h"

#include <dlfcn.h>
#include <link.h>

#include <cstdio>
#include <cstdlib>
#include <mutex>

#include "platform/base/Immortal.h"

namespace platform {
namespace {

// The loaded file that an address belongs to. Neither locks nor searches.
dl_find_object placeOf(const void* address) {
  dl_find_object place{};
  _dl_find_object(const_cast<void*>(address), &place);
  return place;
}

// The machine's loader maps or unmaps one file at a time anyway. With a lock of ours around that, the thread
// sanitizer too knows why one module's memory may become another's.
struct Mapping {
  std::recursive_mutex mutex;
  int unmapping = 0;
};

// Whether the file is in the process, under this or another of its names.
bool isMapped(const std::string& file) {
  void* library = dlopen(file.c_str(), RTLD_LAZY | RTLD_NOLOAD);
  if (library) dlclose(library);
  return library;
}

}  // namespace

Image::Image(void* library) : library_(library) {
  dlinfo(library, RTLD_DI_LINKMAP, &map_);
}

std::unique_ptr<Image> Image::load(const std::string& file) {
  std::lock_guard lock(immortal<Mapping>().mutex);
  if (isMapped(file)) {
    std::fprintf(stderr, "%s is a link to a loaded module; each needs a file of its own\n", file.c_str());
    return nullptr;
  }
  void* library = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
  if (library) return std::unique_ptr<Image>(new Image(library));
  std::fprintf(stderr, "%s\n", dlerror());
  return nullptr;
}

std::unique_ptr<Image> Image::ofPlatform() {
  const char* file = fileAt(reinterpret_cast<void*>(&ofPlatform));
  return std::unique_ptr<Image>(new Image(dlopen(file, RTLD_NOW | RTLD_NOLOAD)));
}

const char* Image::fileAt(const void* address) {
  const link_map* map = placeOf(address).dlfo_link_map;
  return map ? map->l_name : nullptr;
}

Image::~Image() {
  auto& [mutex, unmapping] = immortal<Mapping>();
  std::lock_guard lock(mutex);
  std::string file = map_->l_name;
  ++unmapping;
  dlclose(library_);
  // What a static object frees leaves together with the object's own module.
  if (--unmapping > 0 || !isMapped(file)) return;
  std::fprintf(stderr, "%s stays in the process after it was freed\n", file.c_str());
  std::abort();
}

FARPROC Image::find(const char* name) const {
  void* address = dlsym(library_, name);
  return address && placeOf(address).dlfo_link_map == map_ ? reinterpret_cast<FARPROC>(address) : nullptr;
}

Image::EntryPoint Image::entryPoint() const {
  auto* header = static_cast<const ElfW(Ehdr)*>(placeOf(map_->l_ld).dlfo_map_start);
  return header->e_entry ? reinterpret_cast<EntryPoint>(map_->l_addr + header->e_entry) : nullptr;
}

}  // namespace platform
