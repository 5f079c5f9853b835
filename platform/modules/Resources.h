#pragma once
// What a module or program has in its file besides code: the section ".winres".
//
//   section = count entry*count data*      numbers of 32 bits
//   entry   = type name place size         sorted by type, then by name
//   data    = byte*size [name] [type]      at a multiple of 8, `place` bytes behind the beginning of its entry
//
// A type or name up to 65535 is a number. Others are texts: the table has their hash, with the top bit set, and the
// data are followed by the text itself, folded and ended by a zero. So a look-up compares numbers, and one text at its
// end. ResourceFile.h writes it.

#include <compare>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "platform/base/Inner.h"
#include "platform/include/winbase.h"

namespace platform {

/// Of a resource or a type: a number or a text.
class PLATFORM_INNER ResourceName {
public:
  ResourceName(WORD number) : key_(number) {}
  /// As callers have it: a text, MAKEINTRESOURCEA(1234) or "#1234".
  ResourceName(LPCSTR name);

  /// As the table has it.
  uint32_t key() const { return key_; }
  bool isNumber() const { return key_ <= 0xFFFF; }
  /// Folded; empty for a number.
  const std::string& text() const { return text_; }
  auto operator<=>(const ResourceName&) const = default;

private:
  uint32_t key_;
  std::string text_;
};

struct ResourceEntry {
  uint32_t type;
  uint32_t name;
  uint32_t place;
  uint32_t size;

  std::string_view data() const { return {reinterpret_cast<const char*>(this) + place, size}; }
};

/// Does not own the section.
class Resources {
public:
  Resources() = default;
  /// None when the section is damaged. It must stand at a multiple of 8.
  PLATFORM_INNER explicit Resources(std::string_view section);

  /// Null when there is none.
  PLATFORM_INNER const ResourceEntry* find(const ResourceName& type, const ResourceName& name) const;
  /// Of the string tables; empty when there is none.
  PLATFORM_INNER std::string string(WORD id) const;
  std::span<const ResourceEntry> entries() const { return entries_; }

private:
  std::span<const ResourceEntry> entries_;
};

}  // namespace platform
