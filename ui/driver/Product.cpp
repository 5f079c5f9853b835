#include "ui/driver/Product.h"

#include <winspool.h>

#include "driver/settings/DriverFiles.h"
#include "framework/base/Exception.h"

namespace kiv {

ProductFacts loadProductFacts() {
  char folder[MAX_PATH], environment[] = "Windows NT x86";
  DWORD size;
  if (!GetPrinterDriverDirectoryA(nullptr, environment, 1, reinterpret_cast<LPBYTE>(folder), sizeof folder,
                                  &size))
    throwLastError("loadProductFacts() GetPrinterDriverDirectory");
  return ProductFacts(std::string(folder) + "\\3\\", DriverFiles::own().prefix);
}

std::string getProductName(const ProductFacts& facts) {
  constexpr DWORD kModel = 10000, kMaker = 10001;
  return facts.getText(kMaker) + ' ' + facts.getText(kModel);
}

std::string getPrintProcessorName(const ProductFacts& facts) {
  return getProductName(facts) + " Print Processor";
}

}  // namespace kiv
