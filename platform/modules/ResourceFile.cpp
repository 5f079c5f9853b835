/*
 * Gathers resources and strings, lays them out as a ".winres" section and, for a module without
 * code, wraps that in a small ELF file. The map sorts by type and then name, by their keys first,
 * which is the order the reader's binary search needs. Strings are kept apart until section()
 * packs them into blocks.
 */
#include "platform/modules/ResourceFile.h"

#include <elf.h>

#include <algorithm>
#include <cerrno>
#include <cstddef>
#include <cstdio>
#include <fstream>
#include <system_error>
#include <vector>

#include "platform/text/CodePage.h"

namespace platform {
namespace {

template <class T>
void append(std::string& bytes, const T& value) {
  bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}

/// Sixteen strings, each with its length before it; the first has a number that 16 divides.
std::string block(const std::map<WORD, std::u16string>& strings, WORD first) {
  std::string bytes;
  for (int i = 0; i < 16; ++i) {
    // A number without a string still takes its place as a length of 0, because the reader counts
    // its way to the string.
    auto found = strings.find(static_cast<WORD>(first + i));
    std::u16string_view text = found == strings.end() ? std::u16string_view() : found->second;
    append(bytes, static_cast<WORD>(text.size()));
    bytes.append(reinterpret_cast<const char*>(text.data()), text.size() * sizeof text[0]);
  }
  return bytes;
}

}  // namespace

bool ResourceFile::add(const ResourceName& type, const ResourceName& name, std::string data) {
  return resources_.emplace(std::pair(type, name), std::move(data)).second;
}

bool ResourceFile::addString(WORD id, std::u16string_view text) {
  return strings_.emplace(id, text).second;
}

bool ResourceFile::addString(WORD id, std::string_view text) {
  return addString(id, toUtf16(text));
}

std::string ResourceFile::section() const {
  // A copy, so that the string blocks do not become part of the object and section() can be called
  // again.
  auto resources = resources_;
  for (auto& [id, text] : strings_) {
    // The first string of a block builds it whole; the others find it there. String 35 belongs to
    // block 35 / 16 + 1 = 3, which begins with string 32.
    auto [entry, isNew] = resources.try_emplace({RT_STRING, static_cast<WORD>(id / 16 + 1)});
    if (isNew) entry->second = block(strings_, id & 0xFFF0);
  }
  std::vector<ResourceEntry> entries;
  std::string behind;  // the table
  const size_t start = sizeof(uint32_t) + resources.size() * sizeof(ResourceEntry);
  for (auto& [names, data] : resources) {
    auto& [type, name] = names;
    // Data begin at a multiple of 8 in the section, but the entry stores the distance from itself.
    // With two resources the table ends at 36, the first data go to 40, and their entry at 4
    // stores 36.
    const size_t place = (start + behind.size() + 7) & ~size_t{7};
    const size_t own = sizeof(uint32_t) + entries.size() * sizeof(ResourceEntry);
    entries.push_back(
        {type.key(), name.key(), static_cast<uint32_t>(place - own), static_cast<uint32_t>(data.size())});
    behind.resize(place - start);
    behind += data;
    for (auto* text : {&name, &type})
      if (!text->isNumber()) behind.append(text->text().c_str(), text->text().size() + 1);
  }
  std::string section;
  append(section, static_cast<uint32_t>(entries.size()));
  section.append(reinterpret_cast<const char*>(entries.data()), entries.size() * sizeof entries[0]);
  return section + behind;
}

void ResourceFile::write(const std::string& path) const {
  constexpr char kNames[] = "\0.winres\0.names";
  // 64 bytes of header, 3 * 64 of sections and 24 of names make 280, a multiple of 8, so the
  // resources behind them are aligned.
  struct {
    Elf64_Ehdr head{};
    Elf64_Shdr sections[3]{};  // none, the resources, the names of the sections
    char names[24]{};
  } file;
  const std::string data = section();
  auto& [none, resources, names] = file.sections;
  resources.sh_name = 1;
  resources.sh_type = SHT_PROGBITS;
  resources.sh_flags = SHF_ALLOC;
  resources.sh_offset = sizeof file;
  resources.sh_size = data.size();
  resources.sh_addralign = 8;
  // ".winres" begins at 1 and ends with its zero at 8, so ".names" begins at 9.
  names.sh_name = 9;
  names.sh_type = SHT_STRTAB;
  names.sh_offset = offsetof(decltype(file), names);
  names.sh_size = sizeof kNames;
  std::copy(std::begin(kNames), std::end(kNames), file.names);

  constexpr unsigned char kIdent[] = {ELFMAG0,    ELFMAG1,     ELFMAG2,   ELFMAG3,
                                      ELFCLASS64, ELFDATA2LSB, EV_CURRENT};
  std::copy(std::begin(kIdent), std::end(kIdent), file.head.e_ident);
  file.head.e_type = ET_DYN;
  file.head.e_machine = EM_X86_64;
  file.head.e_version = EV_CURRENT;
  file.head.e_ehsize = sizeof file.head;
  file.head.e_shoff = offsetof(decltype(file), sections);
  file.head.e_shentsize = sizeof none;
  file.head.e_shnum = 3;
  file.head.e_shstrndx = 2;

  const std::string fresh = path + ".new";
  std::ofstream out(fresh, std::ios::binary);
  out.write(reinterpret_cast<const char*>(&file), sizeof file) << data;
  // Closing writes out what is buffered, so a failure shows before the rename. The rename gives
  // the name to the new file; a loaded older one keeps its own inode.
  out.close();
  if (!out || std::rename(fresh.c_str(), path.c_str()) != 0)
    throw std::system_error(errno, std::generic_category(), path);
}

}  // namespace platform
