/*
 * Converts between GUIDs and their text and reads texts from the registry's classes.
 * CLSIDFromString joins the two: it accepts the text form itself, or a name whose CLSID key holds
 * one.
 */
#include "platform/com/ClassNames.h"

#include <cstdio>
#include <cstring>

#include "platform/include/objbase.h"
#include "platform/include/winreg.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

constexpr char kForm[] = "{%08X-%04hX-%04hX-%02hhX%02hhX-%02hhX%02hhX%02hhX%02hhX%02hhX%02hhX}";
// 32 digits, 4 hyphens and 2 braces.
constexpr size_t kLength = 38;

}  // namespace

std::string textOf(const GUID& id) {
  char text[kLength + 1];
  const BYTE* rest = id.Data4;
  snprintf(text, sizeof text, kForm, id.Data1, id.Data2, id.Data3, rest[0], rest[1], rest[2], rest[3],
           rest[4], rest[5], rest[6], rest[7]);
  return text;
}

bool readGuid(const std::string& text, GUID& id) {
  GUID read{};
  BYTE* rest = read.Data4;
  // What sscanf cannot read stays zero, and the comparison below then finds a different text. So
  // its result needs no check.
  sscanf(text.c_str(), kForm, &read.Data1, &read.Data2, &read.Data3, &rest[0], &rest[1], &rest[2], &rest[3],
         &rest[4], &rest[5], &rest[6], &rest[7]);
  // sscanf takes more than this form, such as blanks.
  if (foldCase(textOf(read)) != foldCase(text)) return false;
  id = read;
  return true;
}

std::string classText(const std::string& path, const std::string& name) {
  HKEY key;
  if (RegOpenKeyExA(HKEY_CLASSES_ROOT, path.c_str(), 0, KEY_READ, &key) != ERROR_SUCCESS) return "";
  char text[1024];
  DWORD size = sizeof text, type = 0;
  LONG code = RegQueryValueExA(key, name.c_str(), nullptr, &type, reinterpret_cast<BYTE*>(text), &size);
  RegCloseKey(key);
  if (code != ERROR_SUCCESS || type != REG_SZ) return "";
  // The stored size may include the terminator, or the text may lack one; strnlen copes with both.
  return std::string(text, strnlen(text, size));
}

}  // namespace platform

using namespace platform;

HRESULT WINAPI CLSIDFromString(LPCWSTR text, CLSID* clsid) {
  if (!clsid) return E_INVALIDARG;
  *clsid = {};
  std::string name = text ? fromUtf16(text) : "";
  // An empty name is kept from the registry, where it would ask for "\CLSID" itself.
  bool isKnown = readGuid(name, *clsid) || (!name.empty() && readGuid(classText(name + "\\CLSID"), *clsid));
  return isKnown ? S_OK : CO_E_CLASSSTRING;
}
