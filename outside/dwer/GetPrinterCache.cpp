// vrkadwer.dll answers from the settings that the driver keeps for each printer.

#include <windows.h>

#include <string>

#include "setup/Product.h"
#include "ui/util/services/PrinterCache.h"

using namespace kiv;

namespace {

class Key {
public:
  explicit Key(const std::string& path) {
    RegOpenKeyExA(HKEY_LOCAL_MACHINE, path.c_str(), 0, KEY_READ, &key_);
  }
  ~Key() {
    if (key_) RegCloseKey(key_);
  }
  Key(const Key&) = delete;
  explicit operator bool() const { return key_ != nullptr; }

  void read(const char* name, void* data, DWORD size) const {
    RegQueryValueExA(key_, name, nullptr, nullptr, static_cast<BYTE*>(data), &size);
  }

private:
  HKEY key_ = nullptr;
};

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" __declspec(dllexport) int GetPrinterCache(const char* printer, PRINTERCACHEINFO* record, DWORD,
                                                     DWORD) {
  char name[300 + 1] = "";
  Key(std::string("SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\") + printer + "\\PrinterDriverData")
      .read("OriginalFriendlyName", name, sizeof name - 1);
  const Key settings(std::string(PRODUCT_REGISTRY "\\IjPrtSettings\\") + (*name ? name : "OFN1"));
  if (!settings) return 1;
  settings.read("CartID1", &record->cartridges[0].logicalId, sizeof(DWORD));
  settings.read("CartID2", &record->cartridges[1].logicalId, sizeof(DWORD));
  settings.read("AutoMediaType", &record->media1, sizeof(DWORD));
  settings.read("AutoMediaType2", &record->media2, sizeof(DWORD));
  settings.read("SerialNumber", record->serialNumber, sizeof record->serialNumber - 1);
  return 0;
}
