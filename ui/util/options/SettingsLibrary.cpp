/*
 * Finds vrkawvtr.dll on first use and keeps one reference to it in module_, which the destructor
 * gives back.
 */
#include "ui/util/options/SettingsLibrary.h"

#include "framework/settings/Brand.h"

namespace kiv {

CString getOwnFolder() {
  HMODULE own = nullptr;
  GetModuleHandleExA(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS, reinterpret_cast<LPCSTR>(&getOwnFolder), &own);
  std::string path = getModulePath(own);
  // The call above added a reference to the module, which is returned once its path is known.
  if (own) FreeLibrary(own);
  return path.substr(0, path.rfind('\\') + 1).c_str();
}

SettingsLibrary::~SettingsLibrary() {
  if (module_) FreeLibrary(module_);
}

HMODULE SettingsLibrary::find() {
  if (HMODULE known = module_) return known;
  HMODULE found = LoadLibraryA(GetModuleHandleA(kName) ? CString(kName) : getOwnFolder() + kName);
  HMODULE other = nullptr;
  // The exchange succeeds while module_ is null. Otherwise it puts the winner's handle into other,
  // and the surplus reference is released.
  if (!found || module_.compare_exchange_strong(other, found)) return found;
  FreeLibrary(found);  // another thread was faster
  return other;
}

HMODULE SettingsLibrary::findOrTell() {
  HMODULE found = find();
  if (!found) MessageBoxA(nullptr, getOwnFolder() + kName, "ERROR", MB_OK);
  return found;
}

CString SettingsLibrary::getString(UINT id) {
  char text[256];
  return {text, LoadStringA(find(), id, text, sizeof text)};
}

}  // namespace kiv
