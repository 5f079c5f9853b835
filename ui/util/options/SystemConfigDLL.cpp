#include "ui/util/options/SystemConfigDLL.h"

#include <cstring>

namespace kiv {

BOOL SystemConfigDLL::Initialize(const CString& fileName) {
  if (!library_) library_ = ConfigLibrary(fileName);
  return bool(library_);
}

// First the size, then the data. The library is not asked for more than there is room for.
bool SystemConfigDLL::read(DWORD item, void* first, void* buffer, DWORD room) {
  return library_.ask(item, 0, first, size_) == ERROR_CONFIG_INSUFFICIENT_BUFFER_SIZE && size_ <= room &&
         library_.ask(item, 0, buffer, size_) == ERROR_CONFIG_SUCCESS;
}

DWORD SystemConfigDLL::GetItemData(DWORD item, DWORD& value) {
  char buffer[40] = {};
  if (!read(item, nullptr, buffer, sizeof buffer)) return kFailure;
  memcpy(&value, buffer, sizeof value);
  return value;
}

CString SystemConfigDLL::GetItemData(DWORD item, CString& value) {
  char buffer[256 + 1] = {};
  if (!read(item, buffer, buffer, sizeof buffer - 1)) return kFailureText;
  return value = buffer;
}

}  // namespace kiv
