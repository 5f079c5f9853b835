#include "ui/util/services/CDwerDataRetriever.h"

#include <cstring>

#include "framework/libraries/OutsideLibrary.h"
#include "ui/util/services/DriverFolder.h"

namespace kiv {

BOOL CDwerDataRetriever::GetPrinterCacheData(const CString& printer) {
  spy_.OutputData("CDwerDataRetriever::GetPrinterCacheData()");
  const OutsideLibrary library = LoadDwerDLL();
  auto getPrinterCache = library.find<GetPrinterCacheFunction>("GetPrinterCache");
  if (!getPrinterCache) {
    spy_.OutputData("pfnGetPrinterCache == NULL");
    return FALSE;
  }
  spy_.OutputData("lpFriendlyName ==");
  spy_.OutputData(printer);
  PRINTERCACHEINFO record = {};
  const int answer = getPrinterCache(printer, &record, 0, 0);
  spy_.OutputData("pfnGetPrinterCache(): pfnRet ==");
  spy_.OutputData(answer);
  if (answer == 0) record_ = record;
  spy_.OutputData("GetPrinterCacheData(): bReturn");
  spy_.OutputData(int{answer == 0});
  return answer == 0;
}

OutsideLibrary CDwerDataRetriever::LoadDwerDLL() {
  spy_.OutputData("CDwerDataRetriever::LoadDwerDLL()");
  const CString path = getDriverFolder(product_) + product_.getText("IDO_DWER_DLL_FILENAME");
  spy_.OutputData("dlltoload: ");
  spy_.OutputData(path);
  OutsideLibrary library(path);
  const DWORD code = library ? 0 : GetLastError();
  spy_.OutputData(library ? "DWER DLL Loaded!" : "LoadLibrary() Return Error Code:");
  if (!library) spy_.OutputData(code);
  spy_.OutputData("m_bLoaded ==");
  spy_.OutputData(int{library ? TRUE : FALSE});
  return library;
}

CString CDwerDataRetriever::GetSerialNumber() const {
  return {record_.serialNumber, static_cast<int>(strnlen(record_.serialNumber, sizeof record_.serialNumber))};
}

DWORD CDwerDataRetriever::GetAlignValue(int index) const {
  return index >= 0 && index < std::ssize(record_.alignValues) ? record_.alignValues[index] : 0;
}
DWORD CDwerDataRetriever::GetInkPercent(int index) const {
  return index >= 0 && index < std::ssize(record_.inkPercent) ? record_.inkPercent[index] : 0;
}

const PRINTERCACHEINFO::Cartridge& CDwerDataRetriever::of(int cartridge) const {
  static constexpr PRINTERCACHEINFO::Cartridge kNone = {};
  return cartridge == 1 || cartridge == 2 ? record_.cartridges[cartridge - 1] : kNone;
}

}  // namespace kiv
