#pragma once
#include "framework/base/Exception.h"
#include "framework/settings/Localize.h"

namespace kiv {

/// Where another program of this product lies: "duze.exe" is C:\WINDOWS\system32\vr__duze.exe. A folder below the
/// system directory ends in "\".
inline std::string getInstalledPath(const std::string& name, const std::string& folder = "") {
  char system[MAX_PATH];
  if (GetSystemDirectoryA(system, sizeof system) == 0) throwLastError("no system directory");
  return system + ("\\" + folder) + Localize::getInstance().getLocalId() + name;
}

}  // namespace kiv
