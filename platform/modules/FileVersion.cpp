/*
 * Answers version queries from the version resource in a module's file, without loading the
 * module. Both GetFileVersionInfo functions go through versionOf, so the size reported is that of
 * the resource fetched later. VerQueryValueA then works on the caller's copy alone and needs no
 * file.
 */
#include <cstring>

#include "platform/base/LastError.h"
#include "platform/include/winver.h"
#include "platform/modules/ElfFile.h"
#include "platform/modules/ModuleFiles.h"
#include "platform/modules/VersionBlock.h"

using namespace platform;

static std::string versionOf(LPCSTR name) {
  std::string path = findModuleFile(moduleName(name));
  if (path.empty()) return fail(ERROR_FILE_NOT_FOUND, std::string());
  ElfFile file(path);
  auto entry = file.resources().find(RT_VERSION, WORD{1});
  // Copied, because the file's mapping ends when this function returns.
  std::string version(entry ? entry->data() : "");
  // An absent resource gives an empty text, which fails here like a block without a root.
  return VersionBlock::find(version, "\\") ? version : fail(ERROR_RESOURCE_TYPE_NOT_FOUND, std::string());
}

DWORD WINAPI GetFileVersionInfoSizeA(LPCSTR file, LPDWORD zero) {
  if (zero) *zero = 0;
  return static_cast<DWORD>(versionOf(file).size());
}

BOOL WINAPI GetFileVersionInfoA(LPCSTR file, DWORD, DWORD size, LPVOID data) {
  if (!data) return fail(ERROR_INVALID_PARAMETER);
  std::string version = versionOf(file);
  if (version.empty()) return FALSE;
  if (size < version.size()) return fail(ERROR_INSUFFICIENT_BUFFER);
  narrowTexts(version);
  std::memcpy(data, version.data(), version.size());
  return TRUE;
}

BOOL WINAPI VerQueryValueA(LPCVOID data, LPCSTR block, LPVOID* value, UINT* size) {
  if (!data || !block || !value || !size) return fail(ERROR_INVALID_PARAMETER);
  WORD length = 0;
  // The block starts with its own length; memcpy reads it at any alignment.
  std::memcpy(&length, data, sizeof length);
  auto found = VersionBlock::find({static_cast<char*>(const_cast<LPVOID>(data)), length}, block);
  if (!found) return fail(ERROR_RESOURCE_TYPE_NOT_FOUND);
  *value = found->value.data();
  *size = static_cast<UINT>(found->value.size());
  return TRUE;
}
