#include <algorithm>
#include <cstring>

#include "platform/base/LastError.h"
#include "platform/include/winuser/resources.h"
#include "platform/modules/ModuleTable.h"
#include "platform/text/CodePage.h"

using namespace platform;

// A resource's handle is its entry in the module's table, which knows where the bytes are.
static const ResourceEntry* entryOf(HRSRC resource) {
  return reinterpret_cast<const ResourceEntry*>(resource);
}

HRSRC WINAPI FindResourceA(HMODULE module, LPCSTR name, LPCSTR type) {
  const Resources* resources = modules().resources(module ? module : modules().program());
  if (!resources) return nullptr;
  auto entry = resources->find(type, name);
  if (!entry) return fail<HRSRC>(ERROR_RESOURCE_NAME_NOT_FOUND);
  return reinterpret_cast<HRSRC>(const_cast<ResourceEntry*>(entry));
}

DWORD WINAPI SizeofResource(HMODULE, HRSRC resource) {
  return resource ? entryOf(resource)->size : fail<DWORD>(ERROR_INVALID_HANDLE);
}

HGLOBAL WINAPI LoadResource(HMODULE, HRSRC resource) {
  return resource ? const_cast<char*>(entryOf(resource)->data().data()) : fail<HGLOBAL>(ERROR_INVALID_HANDLE);
}

LPVOID WINAPI LockResource(HGLOBAL resource) {
  return resource;
}

// Strings lie in blocks of sixteen, each with its length before it.
static std::string findString(HINSTANCE module, WORD id) {
  const Resources* resources = modules().resources(module ? module : modules().program());
  auto block = resources ? resources->find(RT_STRING, static_cast<WORD>(id / 16 + 1)) : nullptr;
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

int WINAPI LoadStringA(HINSTANCE module, UINT id, LPSTR buffer, int size) {
  if (!buffer || size <= 0) return 0;
  DWORD before = GetLastError();
  size_t length = findString(module, static_cast<WORD>(id)).copy(buffer, static_cast<size_t>(size) - 1);
  buffer[length] = '\0';
  SetLastError(before);
  return static_cast<int>(length);
}
