#include "platform/modules/Resources.h"

#include <algorithm>
#include <charconv>
#include <cstring>

#include "platform/text/CodePage.h"

namespace platform {

constexpr uint32_t kText = 0x80000000;

ResourceName::ResourceName(LPCSTR name) : value_(static_cast<WORD>(reinterpret_cast<ULONG_PTR>(name))) {
  if (IS_INTRESOURCE(name)) return;
  std::string_view text = name;
  WORD number = 0;
  const char* end = name + text.size();
  if (text.starts_with('#') && std::from_chars(name + 1, end, number).ptr == end && text.size() > 1)
    value_ = number;
  else
    value_ = foldCase(text);
}

Resources::Resources(std::string_view section) {
  uint32_t count = 0;
  if (section.size() < sizeof count) return;
  std::memcpy(&count, section.data(), sizeof count);
  if ((section.size() - sizeof count) / sizeof(ResourceEntry) < count) return;
  std::span entries(reinterpret_cast<const ResourceEntry*>(section.data() + sizeof count), count);
  auto isSound = [&](uint32_t name) {
    return name <= 0xFFFF || (name >= kText && section.find('\0', name - kText) != section.npos);
  };
  for (auto& entry : entries) {
    size_t behind =
        section.size() - static_cast<size_t>(reinterpret_cast<const char*>(&entry) - section.data());
    if (!isSound(entry.type) || !isSound(entry.name) || entry.place > behind ||
        entry.size > behind - entry.place)
      return;
  }
  section_ = section;
  entries_ = entries;
}

std::strong_ordering Resources::compare(uint32_t stored, const ResourceName& wanted) const {
  if (stored < kText)
    return wanted.number() ? stored <=> uint32_t{*wanted.number()} : std::strong_ordering::less;
  if (wanted.number()) return std::strong_ordering::greater;
  return std::strcmp(section_.data() + (stored - kText), wanted.text()->c_str()) <=> 0;
}

const ResourceEntry* Resources::find(const ResourceName& type, const ResourceName& name) const {
  auto order = [&](const ResourceEntry& entry) {
    auto byType = compare(entry.type, type);
    return byType != 0 ? byType : compare(entry.name, name);
  };
  auto found = std::ranges::partition_point(entries_, [&](auto& entry) { return order(entry) < 0; });
  return found != entries_.end() && order(*found) == 0 ? &*found : nullptr;
}

// Strings lie in blocks of sixteen, each with its length before it.
std::string Resources::string(WORD id) const {
  const ResourceEntry* block = find(RT_STRING, static_cast<WORD>(id / 16 + 1));
  std::string_view rest = block ? block->data() : std::string_view();
  for (int skip = id % 16;; --skip) {
    WORD length = 0;
    if (rest.size() < sizeof length) return {};
    std::memcpy(&length, rest.data(), sizeof length);
    rest.remove_prefix(sizeof length);
    std::u16string text(std::min(length * sizeof(WCHAR), rest.size()) / sizeof(WCHAR), u'\0');
    if (skip == 0) {
      std::memcpy(text.data(), rest.data(), text.size() * sizeof(WCHAR));
      return fromUtf16(text);
    }
    rest.remove_prefix(text.size() * sizeof(WCHAR));
  }
}

}  // namespace platform
