/*
 * Reads unnamed registry values; a document's class is the one under its extension in
 * HKEY_CLASSES_ROOT.
 */
#include "platform/shell/FileClasses.h"

namespace platform {

std::string readDefault(HKEY root, const std::string& path) {
  HKEY key;
  if (RegOpenKeyExA(root, path.c_str(), 0, KEY_READ, &key) != ERROR_SUCCESS) return "";
  char text[2 * MAX_PATH] = "";
  // The last byte stays zero, so a value stored without a terminator still ends.
  DWORD size = sizeof text - 1;
  RegQueryValueExA(key, nullptr, nullptr, nullptr, reinterpret_cast<BYTE*>(text), &size);
  RegCloseKey(key);
  return text;
}

std::string classOf(const std::string& name) {
  // In "C:\a.b\c" the last hit is a backslash, so the folder's dot starts no extension.
  const size_t dot = name.find_last_of(".\\/");
  return dot != std::string::npos && name[dot] == '.' ? readDefault(HKEY_CLASSES_ROOT, name.substr(dot)) : "";
}

}  // namespace platform
