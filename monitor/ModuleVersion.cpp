/*
 * Reads the product version out of the version resource of a loaded module's file, found by path,
 * and renders its four numbers as text.
 */
#include "monitor/ModuleVersion.h"

#include <winver.h>

#include <vector>

#include "framework/base/StringBuilder.h"
#include "framework/settings/Brand.h"

namespace kiv {

std::string getModuleVersion(HMODULE module) {
  std::string path = getModulePath(module);
  // A size of 0 means that the file has no version resource. It is tested below, before the empty
  // buffer could be read.
  DWORD zero, size = GetFileVersionInfoSizeA(path.c_str(), &zero);
  std::vector<BYTE> data(size);
  void* found = nullptr;
  UINT length = 0;
  if (size == 0 || !GetFileVersionInfoA(path.c_str(), 0, size, data.data()) ||
      !VerQueryValueA(data.data(), "\\", &found, &length) || length < sizeof(VS_FIXEDFILEINFO))
    return "";
  // This points into data, so the buffer has to live until the text is built.
  auto info = static_cast<const VS_FIXEDFILEINFO*>(found);
  StringBuilder text("Version ");
  text << (info->dwProductVersionMS >> 16) << "." << (info->dwProductVersionMS & 0xFFFF) << "."
       << (info->dwProductVersionLS >> 16) << "." << (info->dwProductVersionLS & 0xFFFF);
  return text.str();
}

}  // namespace kiv
