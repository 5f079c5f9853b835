#pragma once
#include <windows.h>

namespace kiv {

/// What the driver last heard of a printer: 300 bytes, as vrkadwer.dll fills them.
struct PRINTERCACHEINFO {
  struct Cartridge {
    DWORD logicalId, physicalId, savedId;
    DWORD alignRequired;
    DWORD changedCount;
  };

  DWORD status;
  DWORD media1, media2;
  DWORD mediaRest[3];
  DWORD inkStyle;
  DWORD inkPercent[10];
  Cartridge cartridges[2];
  DWORD inkRest[3];
  DWORD alignType;
  DWORD alignValues[36];
  char serialNumber[32];
};
static_assert(sizeof(PRINTERCACHEINFO) == 300);

/// Its export "GetPrinterCache"; 0 for a filled record.
using GetPrinterCacheFunction = int(const char* printer, PRINTERCACHEINFO* record, DWORD, DWORD);

}  // namespace kiv
