/*
 * Translates between paths and item lists. A list is a chain of steps, each a 16-bit size that
 * counts itself, a name and a NUL; a size of zero ends it. makePlace splits a path, makeWay lays
 * out the names and pathOf joins them again. Lists come from malloc, which the Allocator's Free
 * must match.
 */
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
  std::vector<std::string> names;
  if (isInShellOnly(path)) {
    // A printer's name may have backslashes of its own.
    const size_t end = std::min(path.find('\\'), path.size());
    names.push_back(path.substr(0, end));
    if (end < path.size()) names.push_back(path.substr(end + 1));
    return makeWay(names);
  }
  // The drive keeps its backslash: "C:\a\b" becomes "C:\", "a" and "b".
  if (!path.empty()) names.push_back(path.substr(0, kDriveLength));
  for (size_t at = kDriveLength; at < path.size();) {
    const size_t end = std::min(path.find('\\', at), path.size());
    // Leaves out the empty names between doubled backslashes.
    if (end > at) names.push_back(path.substr(at, end - at));
    at = end + 1;
  }
  return makeWay(names);
}

LPITEMIDLIST makeWay(const std::vector<std::string>& names) {
  std::string steps;
  for (const std::string& name : names) {
    // "C:\" takes 2 + 3 + 1 = 6 bytes.
    const auto size = static_cast<USHORT>(kHead + name.size() + 1);
    steps.append(reinterpret_cast<const char*>(&size), kHead).append(name).push_back('\0');
  }
  steps.append(kHead, '\0');
  void* memory = std::malloc(steps.size());
  return static_cast<LPITEMIDLIST>(std::memcpy(memory, steps.data(), steps.size()));
}

std::string pathOf(LPCITEMIDLIST place) {
  std::string path;
  auto* step = reinterpret_cast<const char*>(place);
  // Steps may begin at odd addresses, so the size is copied out. A size of 2 or less holds no name
  // and ends the walk, which would otherwise stand still at 0.
  for (USHORT size; std::memcpy(&size, step, kHead), size > kHead; step += size) {
    // "C:\" already brings its own.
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
  const std::string way = pathOf(place);
  if (isInShellOnly(way)) return FALSE;
  // The buffer must hold MAX_PATH characters, as no size is passed.
  path[way.copy(path, MAX_PATH - 1)] = '\0';
  // My Computer has an empty path and so gives FALSE.
  return *path != '\0';
}
