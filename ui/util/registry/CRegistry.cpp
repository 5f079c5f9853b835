/*
 * Wraps the registry calls around one open key. Open or Create first closes the old key, finds the
 * place and sets key_, on which the other calls then work. Results go through last_, and check()
 * turns a refusal into an exception. Whole trees travel to and from files by way of KeyFile;
 * LoadKey and UnloadKey build on that with a copy in the registry and a note in loaded_.
 */
#include "ui/util/registry/CRegistry.h"

#include "framework/base/Exception.h"
#include "framework/base/Handle.h"
#include "framework/base/OsVersion.h"
#include "framework/settings/RegistryKey.h"
#include "framework/settings/SecurityEveryone.h"
#include "ui/util/registry/KeyFile.h"
#include "ui/util/registry/PrinterKeys.h"

namespace kiv {
namespace {

// A given root is taken as it is. Without one, kModel leads to the key of the model and any other
// mode to that of the printer.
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
  // Stored before the throw, so that GetLastError() still has the code when the exception is
  // caught.
  last_ = result;
  if (result != ERROR_SUCCESS) throw new CRegistryException(result);
}

void CRegistry::Create(DWORD& disposition, HKEY root, const char* subKey, DWORD options, REGSAM access,
                       SECURITY_ATTRIBUTES*) {
  Close();
  RegistryPlace place = locate(root, subKey, mode_, friendlyName_);
  // The SecurityEveryone object is a temporary that lives until the registry call has returned.
  // Its attributes take effect when the key is new; an existing key keeps its own.
  check(guard([&] {
    return RegCreateKeyExA(place.root, place.path, 0, nullptr, options, access,
                           SecurityEveryone(false).getSecurityAttributes(), &key_, &disposition);
  }));
}

BOOL CRegistry::Open(HKEY root, const char* subKey, DWORD options, REGSAM access) {
  Close();
  RegistryPlace place = locate(root, subKey, mode_, friendlyName_);
  // After a refusal key_ is still null from Close(), and calls on it fail with
  // ERROR_INVALID_HANDLE.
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
  // The end of the list is an answer and no failure, though last_ keeps its code. The sizes go in
  // as room and come out as length, so callers set them anew for each index.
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

void CRegistry::SaveKey(const char* file, SECURITY_ATTRIBUTES* security) {
  check(guard([&]() -> int {
    // The whole tree is read before the file is created, so a key that cannot be read leaves no
    // file behind.
    const Data bytes = KeyFile::read(key_).bytes();
    const Handle target(
        CreateFileA(file, GENERIC_WRITE, 0, security, CREATE_NEW, FILE_ATTRIBUTE_NORMAL, nullptr));
    DWORD written = 0;
    const bool isDone =
        target && WriteFile(target.get(), bytes.data(), static_cast<DWORD>(bytes.size()), &written, nullptr);
    // The error code is fetched before target is destroyed, as closing a handle could change it.
    return isDone ? ERROR_SUCCESS : ::GetLastError();
  }));
}

void CRegistry::RestoreKey(const char* file, DWORD) {
  check(guard([&]() -> int {
    CFile source;
    CFileException reason;
    if (!source.Open(file, CFile::modeRead, &reason)) return reason.m_lOsError;
    Data bytes(source.GetLength(), 0);
    source.Read(bytes.data(), static_cast<UINT>(bytes.size()));
    // The file is parsed completely before the key is touched: damaged data ends here with
    // ERROR_INVALID_DATA and the key as it was.
    const auto keys = KeyFile::parse(bytes);
    if (!keys) return ERROR_INVALID_DATA;
    keys->restore(key_);
    return ERROR_SUCCESS;
  }));
}

void CRegistry::LoadKey(const char* subKey, const char* file) {
  CRegistry key;
  // An existing sub-key is not overwritten; check() throws here.
  if (key.Open(key_, subKey, 0, KEY_READ)) check(ERROR_ALREADY_EXISTS);
  DWORD disposition;
  key.Create(disposition, key_, subKey, 0, KEY_ALL_ACCESS, nullptr);
  try {
    key.RestoreKey(file, 0);
  } catch (CRegistryException*) {
    // Takes back the sub-key made above, then passes the same exception on; its catcher deletes
    // it.
    key.Close();
    Remove(subKey);
    throw;
  }
  loaded_[subKey] = file;
}

void CRegistry::UnloadKey(const char* subKey) {
  auto loaded = loaded_.find(subKey);
  if (loaded == loaded_.end()) return check(ERROR_INVALID_PARAMETER);
  // The new state is first written beside the old file, such as "C:\windows.key.new" for
  // "C:\windows.key". If that fails, the old file is still there.
  const std::string file = loaded->second, written = file + ".new";
  CRegistry key;
  if (!key.Open(key_, subKey, 0, KEY_ALL_ACCESS)) check(key.GetLastError());
  // A leftover of this name would make SaveKey fail, since it creates new files only.
  DeleteFileA(written.c_str());
  key.SaveKey(written.c_str(), nullptr);
  // MoveFileA does not replace an existing file, so the old one goes first.
  DeleteFileA(file.c_str());
  check(MoveFileA(written.c_str(), file.c_str()) ? ERROR_SUCCESS : ::GetLastError());
  check(guard([&] { return RegistryKey::recurseDeleteKey(subKey, key_); }));
  loaded_.erase(loaded);
}

CRegistry::OSVersion CRegistry::GetOSVer() {
  auto& system = OsVersion::getInstance();
  const DWORD major = system.getMajorVersion(), minor = system.getMinorVersion();
  // Minor version 0 is 95, 10 is 98 and others, such as 90, are Me.
  if (system.isWin9x()) return minor == 0 ? kWin95 : minor == 10 ? kWin98 : kWinMe;
  if (!system.isNT()) return major ? kWin32s : kUnknown;
  // 5.0 is 2000, while 5.1 and 6.0 both give kWinXp.
  return major <= 4 ? kNt4 : major == 5 && minor == 0 ? kWin2000 : kWinXp;
}

CRegistry::OSVersion CRegistry::GetOSPlatform() {
  OSVersion version = GetOSVer();
  // Relies on the order of the enumerators: kWin32s (3) to kWinMe (6) are one family, and the rest
  // count as NT.
  return version >= kWin32s && version <= kWinMe ? kWin9xFamily : kNtFamily;
}

}  // namespace kiv
