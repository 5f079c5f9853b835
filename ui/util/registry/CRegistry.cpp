#include "ui/util/registry/CRegistry.h"

#include "framework/base/Exception.h"
#include "framework/base/OsVersion.h"
#include "framework/settings/SecurityEveryone.h"
#include "ui/util/registry/PrinterKeys.h"

namespace kiv {
namespace {

RegistryPlace locate(HKEY root, const char* subKey, DWORD mode, const CString& printer) {
  if (root) return {root, subKey};
  return mode == CRegistry::kModel ? GetAIOKey(subKey) : GetOSKey(printer, subKey);
}

}  // namespace

IMPLEMENT_DYNAMIC(CRegistryException, CException)

CRegistry::CRegistry(HKEY root, const char* subKey, DWORD options, REGSAM access) {
  Open(root, subKey, options, access);
}

void CRegistry::check(LONG result) {
  last_ = result;
  if (result != ERROR_SUCCESS) throw new CRegistryException(result);
}

void CRegistry::Create(DWORD& disposition, HKEY root, const char* subKey, DWORD options, REGSAM access,
                       SECURITY_ATTRIBUTES*) {
  Close();
  RegistryPlace place = locate(root, subKey, mode_, friendlyName_);
  check(guard([&] {
    return RegCreateKeyExA(place.root, place.path, 0, nullptr, options, access,
                           SecurityEveryone(false).getSecurityAttributes(), &key_, &disposition);
  }));
}

BOOL CRegistry::Open(HKEY root, const char* subKey, DWORD options, REGSAM access) {
  Close();
  RegistryPlace place = locate(root, subKey, mode_, friendlyName_);
  last_ = RegOpenKeyExA(place.root, place.path, options, access, &key_);
  return last_ == ERROR_SUCCESS;
}

void CRegistry::Close() {
  last_ = key_ ? RegCloseKey(key_) : LONG{ERROR_SUCCESS};
  key_ = nullptr;
}

void CRegistry::Remove(const char* subKey) {
  check(RegDeleteKeyA(key_, subKey));
}

void CRegistry::DeleteValue(const char* name) {
  check(RegDeleteValueA(key_, name));
}

void CRegistry::Write(const char* name, const BYTE* data, DWORD size, DWORD type) {
  check(RegSetValueExA(key_, name, 0, type, data, size));
}

void CRegistry::Read(BYTE* data, DWORD* size, DWORD* type, const char* name) {
  check(RegQueryValueExA(key_, name, nullptr, type, data, size));
}

BOOL CRegistry::EnumValue(DWORD index, char* name, DWORD* nameSize, DWORD* type, BYTE* data,
                          DWORD* dataSize) {
  last_ = RegEnumValueA(key_, index, name, nameSize, nullptr, type, data, dataSize);
  if (last_ == ERROR_NO_MORE_ITEMS) return FALSE;
  check(last_);
  return TRUE;
}

BOOL CRegistry::EnumKey(DWORD index, char* name, DWORD* nameSize, FILETIME* written, char* keyClass,
                        DWORD* classSize) {
  last_ = RegEnumKeyExA(key_, index, name, nameSize, nullptr, keyClass, classSize, written);
  if (last_ == ERROR_NO_MORE_ITEMS) return FALSE;
  check(last_);
  return TRUE;
}

CRegistry::OSVersion CRegistry::GetOSVer() {
  auto& system = OsVersion::getInstance();
  const DWORD major = system.getMajorVersion(), minor = system.getMinorVersion();
  if (system.isWin9x()) return minor == 0 ? kWin95 : minor == 10 ? kWin98 : kWinMe;
  if (!system.isNT()) return major ? kWin32s : kUnknown;
  return major <= 4 ? kNt4 : major == 5 && minor == 0 ? kWin2000 : kWinXp;
}

CRegistry::OSVersion CRegistry::GetOSPlatform() {
  OSVersion version = GetOSVer();
  return version >= kWin32s && version <= kWinMe ? kWin9xFamily : kNtFamily;
}

}  // namespace kiv
