/*
 * Reads and writes single values of an open key; the readers turn the key's exception into an
 * empty result, the writers let it through.
 */
#include "ui/util/registry/RegistryValues.h"

#include <string>

namespace kiv {

static bool read(CRegistry& key, const char* name, void* data, DWORD size) {
  try {
    DWORD type = 0;
    key.Read(static_cast<BYTE*>(data), &size, &type, name);
    return true;
  } catch (CRegistryException* missing) {
    // The exception comes as a pointer, in the manner of MFC, and whoever catches it has to free
    // it.
    missing->Delete();
    return false;
  }
}

std::optional<DWORD> readNumber(CRegistry& key, const char* name) {
  DWORD value = 0;
  return read(key, name, &value, sizeof value) ? std::optional(value) : std::nullopt;
}

std::optional<CString> readText(CRegistry& key, const char* name, DWORD size) {
  std::string text(size + 1, '\0');  // a value may lack its zero
  // Only size bytes are offered to the key, so the extra zero remains as the end.
  return read(key, name, text.data(), size) ? std::optional<CString>(text.c_str()) : std::nullopt;
}

void writeNumber(CRegistry& key, const char* name, DWORD value) {
  key.Write(name, reinterpret_cast<const BYTE*>(&value), sizeof value, REG_DWORD);
}

void writeText(CRegistry& key, const char* name, const CString& value) {
  // GetLength() leaves out the terminating zero, hence one more: "TSA" is stored as 4 bytes.
  key.Write(name, reinterpret_cast<const BYTE*>(value.GetString()), static_cast<DWORD>(value.GetLength()) + 1,
            REG_SZ);
}

}  // namespace kiv
