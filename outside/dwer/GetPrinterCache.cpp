// vrkadwer.dll answers from the settings that the driver keeps for each printer.

#include "driver/settings/PrinterKey.h"
#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"
#include "setup/Product.h"
#include "ui/util/services/PrinterCache.h"

using namespace kiv;

namespace {

/// As many of its bytes as there is room for, whatever their type.
void read(const RegistryKey& key, const char* name, void* data, DWORD size) {
  RegQueryValueExA(key.getHandle(), name, nullptr, nullptr, static_cast<BYTE*>(data), &size);
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" __declspec(dllexport) int GetPrinterCache(const char* printer, PRINTERCACHEINFO* record, DWORD,
                                                     DWORD) {
  return guard([=] {
    const std::string data = std::string("SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\") + printer +
                             "\\PrinterDriverData";
    char name[300 + 1] = "";
    if (registryKeyExists(data, HKEY_LOCAL_MACHINE))
      read(RegistryKey(data), PrinterKey::kNameOfKey, name, sizeof name - 1);
    const RegistryKey settings(std::string(PRODUCT_REGISTRY "\\IjPrtSettings\\") + (*name ? name : "OFN1"));
    read(settings, PrinterKey::kCartridge1, &record->cartridges[0].logicalId, sizeof(DWORD));
    read(settings, PrinterKey::kCartridge2, &record->cartridges[1].logicalId, sizeof(DWORD));
    read(settings, PrinterKey::kMedia1, &record->media1, sizeof(DWORD));
    read(settings, PrinterKey::kMedia2, &record->media2, sizeof(DWORD));
    read(settings, PrinterKey::kSerialNumber, record->serialNumber, sizeof record->serialNumber - 1);
  });
}
