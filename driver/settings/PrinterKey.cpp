#include "driver/settings/PrinterKey.h"

#include "driver/settings/PrinterData.h"
#include "framework/base/Exception.h"

namespace kiv {

PrinterKey::PrinterKey(const std::string& path) {
  HKEY key;
  if (RegOpenKeyExA(HKEY_LOCAL_MACHINE, path.c_str(), 0, KEY_READ, &key) == ERROR_SUCCESS) key_.emplace(key);
}

DWORD PrinterKey::getNumber(const char* name, DWORD otherwise) {
  guard([&] { return key_ && key_->getValue(name, otherwise); });
  return otherwise;
}

std::string PrinterKey::getText(const char* name) {
  std::string text;
  guard([&] { return key_ && key_->getValue(name, text); });
  return text;
}

std::string findSettingsKey(const std::string& registryBase, HANDLE printer) {
  const auto name = readPrinterData(printer, PrinterKey::kNameOfKey);
  return registryBase + "\\IjPrtSettings\\" + (name ? name->text() : "OFN1");
}

}  // namespace kiv
