/*
 * Gives the product's names and places, all but the folder out of one shared ProductFacts object.
 * That object is made from the driver folder at the first call, and the longer names are put
 * together from the shorter ones.
 */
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
  // Drivers of version 3 lie in the subfolder "3" of their environment's folder.
  return std::string(folder) + "\\3\\";
}

const ProductFacts& getProductFacts() {
  // Made once, even when several threads come at the same time. If getDriverFolder() raises, the
  // next call tries again.
  static const ProductFacts facts(getDriverFolder(), DriverFiles::own().prefix);
  return facts;
}

std::string getMakerName() {
  return getProductFacts().getText(ProductFacts::kMaker);
}

std::string getProductName() {
  return getMakerName() + ' ' + getProductFacts().getText(ProductFacts::kModel);
}

std::string getPrintProcessorName() {
  return getProductName() + " Print Processor";
}

std::string getRegistryBase() {
  return getProductFacts().getText(ProductFacts::kRegistryBase);
}

std::string getUsageFileName() {
  return getProductFacts().getText(ProductFacts::kUsageFile);
}

}  // namespace kiv
