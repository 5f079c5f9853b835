#include <cstring>

#include "platform/base/LastError.h"
#include "platform/include/winver.h"
#include "platform/modules/ModuleFiles.h"
#include "platform/modules/Resources.h"

using namespace platform;

static std::string versionOf(LPCSTR name) {
  std::string file = findModuleFile(moduleName(name));
  if (file.empty()) return fail(ERROR_FILE_NOT_FOUND, std::string());
  auto version = findResource(file, kVersionResource, 1);
  return version && version->size() == sizeof(VS_FIXEDFILEINFO)
             ? *version
             : fail(ERROR_RESOURCE_TYPE_NOT_FOUND, std::string());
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
  std::memcpy(data, version.data(), version.size());
  return TRUE;
}

BOOL WINAPI VerQueryValueA(LPCVOID data, LPCSTR block, LPVOID* value, UINT* size) {
  if (!data || !block || !value || !size) return fail(ERROR_INVALID_PARAMETER);
  if (std::string_view(block) != "\\") return fail(ERROR_RESOURCE_TYPE_NOT_FOUND);
  *value = const_cast<LPVOID>(data);
  *size = sizeof(VS_FIXEDFILEINFO);
  return TRUE;
}
