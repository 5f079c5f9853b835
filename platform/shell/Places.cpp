#include "platform/shell/Places.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "platform/com/Component.h"

namespace platform {
namespace {

constexpr size_t kDriveLength = 3;  // "C:\"
constexpr size_t kHead = sizeof(USHORT);

struct Allocator : Component<IMalloc> {
  void* Alloc(SIZE_T size) override { return std::malloc(size); }
  void Free(void* memory) override { std::free(memory); }
};

}  // namespace

LPITEMIDLIST makePlace(const std::string& path) {
  std::string steps;
  auto add = [&](const std::string& name) {
    const auto size = static_cast<USHORT>(kHead + name.size() + 1);
    steps.append(reinterpret_cast<const char*>(&size), kHead).append(name).push_back('\0');
  };
  if (!path.empty()) add(path.substr(0, kDriveLength));
  for (size_t at = kDriveLength; at < path.size();) {
    const size_t end = std::min(path.find('\\', at), path.size());
    if (end > at) add(path.substr(at, end - at));
    at = end + 1;
  }
  steps.append(kHead, '\0');
  void* memory = std::malloc(steps.size());
  return static_cast<LPITEMIDLIST>(std::memcpy(memory, steps.data(), steps.size()));
}

std::string pathOf(LPCITEMIDLIST place) {
  std::string path;
  auto* step = reinterpret_cast<const char*>(place);
  for (USHORT size; std::memcpy(&size, step, kHead), size > kHead; step += size) {
    if (!path.empty() && !path.ends_with('\\')) path += '\\';
    path += std::string(step + kHead, strnlen(step + kHead, size - kHead));
  }
  return path;
}

}  // namespace platform

using namespace platform;

HRESULT WINAPI SHGetMalloc(IMalloc** allocator) {
  if (!allocator) return E_POINTER;
  *allocator = new Allocator;
  return S_OK;
}

BOOL WINAPI SHGetPathFromIDListA(LPCITEMIDLIST place, LPSTR path) {
  if (!place || !path) return FALSE;
  path[pathOf(place).copy(path, MAX_PATH - 1)] = '\0';
  return *path != '\0';
}
