/*
 * Answers the Windows resource calls from the table in each module's file. FindResourceA gives out
 * a pointer to the entry itself, so the calls after it need no look-up and ignore their module
 * argument. Handles and bytes point into the module and end with it; only LoadStringA copies.
 */
#include "platform/base/LastError.h"
#include "platform/include/winuser/resources.h"
#include "platform/modules/ModuleTable.h"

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

int WINAPI LoadStringA(HINSTANCE module, UINT id, LPSTR buffer, int size) {
  if (!buffer || size <= 0) return 0;
  DWORD before = GetLastError();
  const Resources* resources = modules().resources(module ? module : modules().program());
  const std::string text = resources ? resources->string(static_cast<WORD>(id)) : "";
  // Leaves a place for the zero: with size 5, at most 4 characters are copied.
  const size_t length = text.copy(buffer, static_cast<size_t>(size) - 1);
  buffer[length] = '\0';
  // A missing module or string shows only as length 0; the caller's last error stays as it was.
  SetLastError(before);
  return static_cast<int>(length);
}
