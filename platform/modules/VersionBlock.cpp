/*
 * Reads a tree of blocks in the caller's own bytes and changes it there. One function cuts the
 * next block off the front of a span and checks its lengths; the search by path and the narrowing
 * of texts both go through it, so neither reads past a damaged block. Values and inner blocks are
 * views: they are good only as long as those bytes.
 */
#include "platform/modules/VersionBlock.h"

#include <algorithm>
#include <cstring>

#include "platform/text/CodePage.h"

namespace platform {
namespace {

constexpr size_t kDeepest = 4;  // the record, its kinds, a language, a text

struct Head {
  WORD length;
  WORD valueLength;
  WORD isText;
};

// Behind so many bytes the next part begins.
std::span<char> behind(std::span<char> bytes, size_t size) {
  // Rounds up to a multiple of 4, counted from the front of the span: 41 becomes 44. The last part
  // may lack its padding, hence the limit.
  return bytes.subspan(std::min((size + 3) & ~size_t{3}, bytes.size()));
}

// The next block, off the front. Nothing at the end, and for a damaged one.
std::optional<VersionBlock> take(std::span<char>& blocks, Head& head) {
  if (blocks.size() < sizeof head) return {};
  std::memcpy(&head, blocks.data(), sizeof head);
  // A length below the 6 bytes of the head could keep the callers' loops on the same spot for
  // ever.
  if (head.length < sizeof head || head.length > blocks.size()) return {};
  std::span<char> block = blocks.first(head.length);
  blocks = behind(blocks, head.length);

  std::u16string key((block.size() - sizeof head) / sizeof(WCHAR), u'\0');
  std::memcpy(key.data(), &block[0] + sizeof head, key.size() * sizeof(WCHAR));
  key.resize(std::min(key.find(u'\0'), key.size()));
  std::span<char> value = behind(block, sizeof head + (key.size() + 1) * sizeof(WCHAR));
  const size_t size = head.valueLength * (head.isText ? sizeof(WCHAR) : 1);
  if (size > value.size()) return {};
  return VersionBlock{fromUtf16(key), value.first(size), behind(value, size)};
}

void narrowTexts(std::span<char> blocks, size_t depth) {
  for (Head head; depth < kDeepest;) {
    // Kept because take moves the span on, and the head is written back here.
    char* place = blocks.data();
    auto block = take(blocks, head);
    if (!block) return;
    if (head.isText && !block->value.empty()) {
      std::u16string text(block->value.size() / sizeof(WCHAR), u'\0');
      std::memcpy(text.data(), block->value.data(), block->value.size());
      fromUtf16(text).copy(block->value.data(), text.size());
      // The value's length can stay: 4 letters took 8 bytes, and now the same 4 counts bytes, as
      // it does for whatever is no text.
      head.isText = 0;
      std::memcpy(place, &head, sizeof head);
    } else {
      narrowTexts(block->inner, depth + 1);
    }
  }
}

}  // namespace

// The first block is the root, whose own key is not compared; an empty path or "\" gives it. Each
// further part of the path goes one level down and takes the first block with that key.
std::optional<VersionBlock> VersionBlock::find(std::span<char> blocks, std::string_view path) {
  Head head;
  auto found = take(blocks, head);
  while (found && !path.empty()) {
    path.remove_prefix(path.starts_with('\\'));
    std::string key = foldCase(path.substr(0, path.find('\\')));
    if (key.empty()) break;
    path.remove_prefix(key.size());
    std::span<char> inner = found->inner;
    do found = take(inner, head);
    while (found && foldCase(found->key) != key);
  }
  return found;
}

void narrowTexts(std::span<char> blocks) {
  narrowTexts(blocks, 0);
}

}  // namespace platform
