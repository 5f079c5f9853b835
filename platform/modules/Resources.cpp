/*
 * Reads a ".winres" section in place, without copying it. The constructor checks bounds and text
 * endings once, so that look-ups can follow an entry without checking again. Callers' names become
 * the same keys as in the table, and find() searches it by halves, relying on the order in which
 * it was written.
 */
#include "platform/modules/Resources.h"

#include <algorithm>
#include <charconv>
#include <cstring>

#include "platform/text/CodePage.h"

namespace platform {
namespace {

constexpr uint32_t kText = 0x80000000;

// The results are stored in files, so any change here makes the named resources of existing files
// impossible to find.
uint32_t hash(std::string_view text) {
  uint64_t hash = text.size();
  for (uint64_t word; !text.empty(); text.remove_prefix(std::min(text.size(), sizeof word))) {
    word = 0;
    std::memcpy(&word, text.data(), std::min(text.size(), sizeof word));
    hash = (hash ^ word) * 0x9E3779B97F4A7C15;
    hash ^= hash >> 32;
  }
  return static_cast<uint32_t>(hash);
}

// With the type in the upper half, one comparison orders by type and then by name: type 10 and
// name 5 give 0xA00000005.
uint64_t keyOf(uint32_t type, uint32_t name) {
  return uint64_t{type} << 32 | name;
}

bool isKey(uint32_t key) {
  return key <= 0xFFFF || key >= kText;
}

// Takes a text off the front. False when it does not end.
bool skipText(std::string_view& rest) {
  const size_t end = rest.find('\0');
  if (end == rest.npos) return false;
  rest.remove_prefix(end + 1);
  return true;
}

// Texts with the same hash are rare, but not the same.
bool hasNames(const ResourceEntry& entry, const ResourceName& type, const ResourceName& name) {
  // Only texts are stored behind the data, the name before the type. When the name is a number,
  // the type's text comes at once.
  const char* text = entry.data().data() + entry.size;
  if (!name.isNumber()) {
    if (name.text() != text) return false;
    text += name.text().size() + 1;
  }
  return type.isNumber() || type.text() == text;
}

}  // namespace

ResourceName::ResourceName(LPCSTR name) : key_(static_cast<WORD>(reinterpret_cast<ULONG_PTR>(name))) {
  if (IS_INTRESOURCE(name)) return;
  const std::string_view text = name;
  if (WORD number = 0; text.starts_with('#')) {
    const char* end = name + text.size();
    // The digits must reach to the end: "#12" is the number 12, while "#" and "#12x" stay texts.
    if (text.size() > 1 && std::from_chars(name + 1, end, number).ptr == end) {
      key_ = number;
      return;
    }
  }
  text_ = foldCase(text);
  key_ = kText | hash(text_);
}

Resources::Resources(std::string_view section) {
  uint32_t count = 0;
  if (section.size() < sizeof count) return;
  std::memcpy(&count, section.data(), sizeof count);
  if ((section.size() - sizeof count) / sizeof(ResourceEntry) < count) return;
  const std::span entries(reinterpret_cast<const ResourceEntry*>(section.data() + sizeof count), count);
  for (auto& entry : entries) {
    std::string_view behind =
        section.substr(static_cast<size_t>(reinterpret_cast<const char*>(&entry) - section.data()));
    // The place is checked first, or the subtraction for the size could wrap around.
    if (!isKey(entry.type) || !isKey(entry.name) || entry.place > behind.size() ||
        entry.size > behind.size() - entry.place)
      return;
    behind.remove_prefix(size_t{entry.place} + entry.size);
    for (uint32_t key : {entry.name, entry.type})
      if (key >= kText && !skipText(behind)) return;
  }
  // Set only after the last entry has passed, so one bad entry leaves the object empty.
  entries_ = entries;
}

const ResourceEntry* Resources::find(const ResourceName& type, const ResourceName& name) const {
  const uint64_t wanted = keyOf(type.key(), name.key());
  auto key = [](auto& entry) { return keyOf(entry.type, entry.name); };
  // Different names can share a key, so the search goes on through all equal keys until the texts
  // agree.
  for (auto found = std::ranges::lower_bound(entries_, wanted, {}, key);
       found != entries_.end() && key(*found) == wanted; ++found)
    if (hasNames(*found, type, name)) return &*found;
  return nullptr;
}

// Strings lie in blocks of sixteen, each with its length before it.
std::string Resources::string(WORD id) const {
  const ResourceEntry* block = find(RT_STRING, static_cast<WORD>(id / 16 + 1));
  std::string_view rest = block ? block->data() : std::string_view();
  // String 35 is in block 3 with three strings to skip. A missing block is an empty rest and ends
  // at the first check.
  for (int skip = id % 16;; --skip) {
    WORD length = 0;
    if (rest.size() < sizeof length) return {};
    std::memcpy(&length, rest.data(), sizeof length);
    rest.remove_prefix(sizeof length);
    // A length that runs past the end of the block is cut to the whole characters that are left.
    std::u16string text(std::min(length * sizeof(WCHAR), rest.size()) / sizeof(WCHAR), u'\0');
    if (skip == 0) {
      std::memcpy(text.data(), rest.data(), text.size() * sizeof(WCHAR));
      return fromUtf16(text);
    }
    rest.remove_prefix(text.size() * sizeof(WCHAR));
  }
}

}  // namespace platform
