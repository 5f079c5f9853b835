#include "platform/modules/Resources.h"

#include <elf.h>
#include <fcntl.h>

#include <algorithm>
#include <cstring>
#include <vector>

#include "platform/base/Descriptor.h"

namespace platform {
namespace {

constexpr size_t kLongestSection = 64 << 20;

/// So many T at a place in the file; nothing when it is shorter.
template <class T>
std::vector<T> read(int file, uint64_t at, uint64_t count) {
  if (count > kLongestSection / sizeof(T)) return {};
  std::vector<T> found(count);
  auto size = static_cast<ssize_t>(count * sizeof(T));
  return pread(file, found.data(), count * sizeof(T), static_cast<off_t>(at)) == size ? found
                                                                                      : std::vector<T>();
}

std::vector<char> readSection(int file, std::string_view wanted) {
  auto header = read<Elf64_Ehdr>(file, 0, 1);
  if (header.empty() || std::memcmp(header[0].e_ident, ELFMAG, SELFMAG) != 0) return {};
  auto sections = read<Elf64_Shdr>(file, header[0].e_shoff, header[0].e_shnum);
  if (header[0].e_shstrndx >= sections.size()) return {};
  auto& names = sections[header[0].e_shstrndx];
  std::vector<char> text = read<char>(file, names.sh_offset, names.sh_size);
  text.push_back('\0');
  for (auto& section : sections)
    if (section.sh_name < text.size() && text.data() + section.sh_name == wanted)
      return read<char>(file, section.sh_offset, section.sh_size);
  return {};
}

}  // namespace

std::optional<std::string> findResource(const std::string& path, DWORD type, DWORD name) {
  Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
  std::vector<char> section = file ? readSection(file, ".winres") : std::vector<char>();
  std::string_view rest(section.data(), section.size());
  for (DWORD head[3]; rest.size() >= sizeof head;) {
    std::memcpy(head, rest.data(), sizeof head);
    rest.remove_prefix(sizeof head);
    if (head[2] > rest.size()) break;
    if (head[0] == type && head[1] == name) return std::string(rest.substr(0, head[2]));
    rest.remove_prefix(std::min<size_t>(rest.size(), (head[2] + 3ul) & ~3ul));
  }
  return std::nullopt;
}

}  // namespace platform
