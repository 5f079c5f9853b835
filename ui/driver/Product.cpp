#include "ui/driver/Product.h"

#include <winspool.h>

#include "driver/settings/DriverFiles.h"
#include "framework/base/Exception.h"

namespace kiv {

std::string getDriverFolder() {
  char folder[MAX_PATH], environment[] = "Windows NT x86";
  DWORD size;
  if (!GetPrinterDriverDirectoryA(nullptr, environment, 1, reinterpret_cast<LPBYTE>(folder), sizeof folder,
                                  &size))
    throwLastError("getDriverFolder() GetPrinterDriverDirectory");
  return std::string(folder) + "\\3\\";
}

const ProductFacts& getProductFacts() {
  static const ProductFacts facts(getDriverFolder(), DriverFiles::own().prefix);
  return facts;
}

std::string getMakerName() {
  constexpr DWORD kMaker = 10001;
  return getProductFacts().getText(kMaker);
}

std::string getProductName() {
  constexpr DWORD kModel = 10000;
  return getMakerName() + ' ' + getProductFacts().getText(kModel);
}

std::string getPrintProcessorName() {
  return getProductName() + " Print Processor";
}

std::string getRegistryBase() {
  constexpr DWORD kRegistryBase = 10002;
  return getProductFacts().getText(kRegistryBase);
}

std::string getUsageFileName() {
  constexpr DWORD kUsageFile = 10006;
  return getProductFacts().getText(kUsageFile);
}

}  // namespace kiv
