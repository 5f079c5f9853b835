#include "ui/util/options/SystemConfigDLL.h"

#include <cstring>

namespace kiv {

BOOL SystemConfigDLL::Initialize(const CString& fileName) {
  if (getConfigData_) return TRUE;
  library_ = OutsideLibrary(fileName);
  getConfigData_ = library_.find<GetConfigDataFunction>("GetConfigData");
  return getConfigData_ != nullptr;
}

// First the size, then the data. The library is not asked for more than there is room for.
bool SystemConfigDLL::read(DWORD item, void* first, void* buffer, DWORD room) {
  return getConfigData_ &&
         getConfigData_(0, item, 0, first, &size_) == ERROR_CONFIG_INSUFFICIENT_BUFFER_SIZE &&
         size_ <= room && getConfigData_(0, item, 0, buffer, &size_) == ERROR_CONFIG_SUCCESS;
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
