// A configuration library for tests, with an item for each thing that can be wrong with one.

#include <cstring>

#include "ui/util/options/SystemConfigDLL.h"

using namespace kiv;

namespace {

int tell(const void* value, DWORD needed, void* buffer, DWORD* size) {
  const bool fits = buffer && *size >= needed;
  *size = needed;
  if (fits) memcpy(buffer, value, needed);
  return fits ? ERROR_CONFIG_SUCCESS : ERROR_CONFIG_INSUFFICIENT_BUFFER_SIZE;
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" __declspec(dllexport) int GetConfigData(DWORD, DWORD item, DWORD, void* buffer, DWORD* size) {
  static constexpr char kLong[300] = "more than there is room for";
  static constexpr DWORD kFive = 5, kNoNumber = 0xFFFFFFFF;
  switch (item) {
    case 1:
      return tell("Vorn", 5, buffer, size);
    case 2:
      return tell("X100 Series", 12, buffer, size);
    case 3:
      return tell(&kFive, sizeof kFive, buffer, size);
    case 4:
      return tell(&kNoNumber, sizeof kNoNumber, buffer, size);
    case 5:
      return tell(kLong, sizeof kLong, buffer, size);
    default:
      return ERROR_CONFIG_UNDEFINED_ITEM;
  }
}
