/*
 * Turns the bytes of a value into the number, text or blob that its row holds, and back. toStored
 * chooses the form by type and bytes, while fromStored goes by the form it finds in the row.
 */
#include "platform/registry/StoredData.h"

#include <algorithm>
#include <cstring>

#include "platform/include/winreg.h"
#include "platform/text/CodePage.h"

namespace platform {

StoredValue toStored(DWORD type, std::string_view bytes) {
  if (type == REG_DWORD && bytes.size() == sizeof(DWORD)) {
    DWORD number;
    std::memcpy(&number, bytes.data(), sizeof number);
    return int64_t{number};
  }
  // What must not occur within the text, or the way back would give other bytes.
  char foreign = type == REG_MULTI_SZ ? '\n' : '\0';
  // "ab\0" becomes the text "ab"; "ab" without its NUL stays a blob.
  if ((type == REG_SZ || type == REG_MULTI_SZ) && bytes.ends_with('\0') &&
      bytes.substr(0, bytes.size() - 1).find(foreign) == bytes.npos) {
    std::string text = toUtf8(bytes.substr(0, bytes.size() - 1));
    // The strings "a\0b\0\0" have lost one NUL here and become "a\nb\n".
    std::ranges::replace(text, '\0', '\n');
    return text;
  }
  return Blob{bytes};
}

std::string fromStored(DWORD type, const Statement& row, int column) {
  if (row.isNumber(column)) {
    auto number = static_cast<DWORD>(row.number(column));
    return {reinterpret_cast<const char*>(&number), sizeof number};
  }
  if (!row.isText(column)) return std::string(row.bytes(column));
  std::string text = fromUtf8(row.bytes(column));
  if (type == REG_MULTI_SZ) std::ranges::replace(text, '\n', '\0');
  return text + '\0';
}

}  // namespace platform
