#pragma once
// What a module or program has in its file besides code: the section ".winres".
//
//   section = count entry*count text* data*     numbers of 32 bits
//   entry   = type name place size              sorted by type, then by name; numbers stand before texts
//
// A type or name up to 65535 is a number. Others, without their top bit, say where in the section their text stands:
// folded, ended by a zero. The data of an entry lie `place` bytes behind its own beginning, at a multiple of 8 in the
// section. ResourceFile.h writes it.

#include <compare>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "platform/base/Inner.h"
#include "platform/include/winbase.h"

namespace platform {

/// Of a resource or a type: a number or a folded text.
class PLATFORM_INNER ResourceName {
public:
  ResourceName(WORD number) : value_(number) {}
  /// As callers have it: a text, MAKEINTRESOURCEA(1234) or "#1234".
  ResourceName(LPCSTR name);

  const WORD* number() const { return std::get_if<WORD>(&value_); }
  const std::string* text() const { return std::get_if<std::string>(&value_); }
  auto operator<=>(const ResourceName&) const = default;

private:
  std::variant<WORD, std::string> value_;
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
  std::strong_ordering compare(uint32_t stored, const ResourceName& wanted) const;

  std::string_view section_;
  std::span<const ResourceEntry> entries_;
};

}  // namespace platform
