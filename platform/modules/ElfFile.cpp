/*
 * Reads the headers of an ELF file without loading it, decides whether it is a program or data
 * only, and maps the pages of its ".winres" section as resources. The constructor works from the
 * head through the segments to the section and returns at the first piece that is missing or does
 * not fit, which leaves the later members at their defaults.
 */
#include "platform/modules/ElfFile.h"

#include <elf.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>

#include <algorithm>
#include <cstring>
#include <vector>

#include "platform/base/Descriptor.h"

namespace platform {
namespace {

/// So many T at a place in the file; nothing when it is shorter.
template <class T>
std::vector<T> read(int file, uint64_t at, size_t count) {
  std::vector<T> found(count);
  auto size = static_cast<ssize_t>(count * sizeof(T));
  return pread(file, found.data(), count * sizeof(T), static_cast<off_t>(at)) == size ? found
                                                                                      : std::vector<T>();
}

/// Programs have an interpreter.
bool isProgramOrData(const std::vector<Elf64_Phdr>& segments) {
  auto has = [&](auto test) { return std::ranges::any_of(segments, test); };
  // An empty list has no executable segment either, so unreadable program headers also give true.
  return has([](auto& segment) { return segment.p_type == PT_INTERP; }) ||
         !has([](auto& segment) { return segment.p_type == PT_LOAD && segment.p_flags & PF_X; });
}

/// All zero when there is none of that name.
Elf64_Shdr findSection(int file, const Elf64_Ehdr& head, std::string_view wanted) {
  auto sections = read<Elf64_Shdr>(file, head.e_shoff, head.e_shnum);
  // Also catches a failed read, as any index is beyond an empty table.
  if (head.e_shstrndx >= sections.size()) return {};
  auto& names = sections[head.e_shstrndx];
  // The limit of 64 KiB keeps a damaged size from asking for a huge buffer.
  std::vector<char> text = read<char>(file, names.sh_offset, std::min<size_t>(names.sh_size, 1 << 16));
  // Ends the last name even when the table does not, so that comparing stays inside text.
  text.push_back('\0');
  auto found = std::ranges::find_if(sections, [&](auto& section) {
    return section.sh_name < text.size() && text.data() + section.sh_name == wanted;
  });
  return found == sections.end() ? Elf64_Shdr{} : *found;
}

}  // namespace

void ElfFile::Unmap::operator()(void* pages) const {
  munmap(pages, size);
}

ElfFile::ElfFile(const std::string& path) {
  Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
  auto head = file ? read<Elf64_Ehdr>(file, 0, 1) : std::vector<Elf64_Ehdr>();
  if (head.empty() || std::memcmp(head[0].e_ident, ELFMAG, SELFMAG) != 0) return;
  isOnlyResources_ = isProgramOrData(read<Elf64_Phdr>(file, head[0].e_phoff, head[0].e_phnum));

  const Elf64_Shdr section = findSection(file, head[0], ".winres");
  struct stat facts {};
  fstat(file, &facts);
  const auto length = static_cast<uint64_t>(facts.st_size);
  // Subtracting after the offset is checked cannot wrap, as offset + size could: with length 1000,
  // offset 900 and size 200, 200 > 100 refuses it.
  if (section.sh_size == 0 || section.sh_offset > length || section.sh_size > length - section.sh_offset)
    return;
  // mmap takes only offsets at a page boundary. With pages of 4096 bytes, a section at 0x2340
  // gives 0x340 here and a mapping from 0x2000.
  const size_t before = section.sh_offset % static_cast<size_t>(sysconf(_SC_PAGESIZE));
  const size_t size = before + section.sh_size;
  void* pages =
      mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, static_cast<off_t>(section.sh_offset - before));
  if (pages == MAP_FAILED) return;
  pages_ = {pages, Unmap{size}};
  // Pages start aligned, so before alone decides whether the section lies on 8 bytes; otherwise
  // there are no resources.
  if (before % 8 == 0) resources_ = Resources({static_cast<const char*>(pages) + before, section.sh_size});
}

}  // namespace platform
