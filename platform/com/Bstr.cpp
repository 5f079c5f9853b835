/*
 * Keeps each string's byte size in front of its text. Callers hold the address of the text, from
 * which blockOf steps back to the allocation, so length and release need pointers that
 * SysAllocString made.
 */
#include <cstdlib>
#include <cstring>
#include <string_view>

#include "platform/include/oleauto.h"

namespace {

/// size of the text in bytes | text | NUL
struct Block {
  uint32_t size;
  WCHAR text[1];
};

Block* blockOf(BSTR text) {
  return reinterpret_cast<Block*>(reinterpret_cast<char*>(text) - offsetof(Block, text));
}

}  // namespace

BSTR WINAPI SysAllocString(LPCWSTR text) {
  if (!text) return nullptr;
  // "abc" counts 6 bytes; with size field and terminator 12 are allocated.
  size_t size = std::u16string_view(text).size() * sizeof(WCHAR);
  auto* block = static_cast<Block*>(std::malloc(offsetof(Block, text) + size + sizeof(WCHAR)));
  if (!block) return nullptr;
  block->size = static_cast<uint32_t>(size);
  std::memcpy(block->text, text, size + sizeof(WCHAR));
  return block->text;
}

UINT WINAPI SysStringLen(BSTR text) {
  return text ? blockOf(text)->size / sizeof(WCHAR) : 0;
}

void WINAPI SysFreeString(BSTR text) {
  if (text) std::free(blockOf(text));
}
