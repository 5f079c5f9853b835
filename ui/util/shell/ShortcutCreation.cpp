#include "ui/util/shell/ShortcutCreation.h"

#include <shlobj.h>

#include <algorithm>

#include "framework/base/StringBuilder.h"
#include "framework/libraries/ComInitialize.h"
#include "ui/util/registry/RegistryValues.h"

namespace kiv {
namespace {

constexpr char kShellFolders[] = "Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\Shell Folders";

/// The names in the registry of the user's own folder and that of all users, and where it lies when they are missing.
constexpr struct {
  const char* own;
  const char* common;
  const char* belowWindows;
} kLocations[] = {{"Desktop", "Common Desktop", "\\All Users\\Desktop"},
                  {"Programs", "Common Programs", "\\All Users\\Start Menu\\Programs"},
                  {"Start Menu", "Common Start Menu", "\\All Users\\Start Menu"}};

CString folderOf(const CString& file) {
  return file.Left(std::max(0, file.ReverseFind('\\')));
}

/// Each step only after the one before it.
HRESULT describe(IShellLinkA& link, const CString& target, const CString& arguments) {
  HRESULT code = link.SetPath(target);
  if (SUCCEEDED(code)) code = link.SetArguments(arguments);
  return SUCCEEDED(code) ? link.SetWorkingDirectory(folderOf(target)) : code;
}

HRESULT save(IShellLinkA& link, const std::string& path) {
  void* object = nullptr;
  HRESULT code = link.QueryInterface(IID_IPersistFile, &object);
  if (FAILED(code)) return code;
  ComPointer file(static_cast<IPersistFile*>(object));
  return path.size() < MAX_PATH ? file->Save(toWideString(path).c_str(), TRUE) : E_INVALIDARG;
}

}  // namespace

HRESULT ShortcutCreation::CreateShortcut(const CString& target, const CString& arguments, const CString& name,
                                         const CString& iconFile, int iconIndex, bool hasIcon, bool isFolder,
                                         int location, const CString& subFolder) {
  ComForThread com;
  if (FAILED(com.code())) return com.code();
  CString path = findFolder(location) + "\\";
  if (!subFolder.IsEmpty()) path += subFolder + "\\";
  path += name;
  if (isFolder) return CreateDirectoryA(path, nullptr) ? 0 : -1;

  void* object = nullptr;
  HRESULT code = CoCreateInstance(CLSID_ShellLink, nullptr, CLSCTX_INPROC_SERVER, IID_IShellLinkA, &object);
  if (FAILED(code)) return code;
  ComPointer link(static_cast<IShellLinkA*>(object));
  code = describe(*link, target, arguments);
  if (SUCCEEDED(code) && hasIcon) code = link->SetIconLocation(iconFile, iconIndex);
  if (FAILED(code)) return code;
  if (CString(path).MakeLower().Find(".lnk") < 0) path += ".lnk";
  return save(*link, path.GetString());
}

CString ShortcutCreation::findFolder(int location) {
  if (location < kDesktop || location > kStartMenu) return "";
  const auto& [own, common, belowWindows] = kLocations[location - kDesktop];
  const bool isNt = CRegistry::GetOSPlatform() == CRegistry::kNtFamily;
  CString path;
  if (hasFailed_ || !isNt) hasFailed_ = !read(HKEY_CURRENT_USER, own, path) || hasFailed_;
  if (hasFailed_ || isNt) hasFailed_ = !read(HKEY_LOCAL_MACHINE, common, path);
  if (!path.IsEmpty()) return path;
  char windows[MAX_PATH] = "";
  GetWindowsDirectoryA(windows, sizeof windows);
  return CString(windows) + belowWindows;
}

bool ShortcutCreation::read(HKEY root, const char* value, CString& path) {
  CRegistry key;
  auto found = key.Open(root, kShellFolders, 0, KEY_READ) ? readText(key, value) : std::nullopt;
  if (found) path = *found;
  return found.has_value();
}

}  // namespace kiv
