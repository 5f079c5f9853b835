/*
 * Works out where the settings of a printer or of the model lie in the registry, as a root and a
 * path, and leaves opening or making that key to the caller. GetOSKey() chooses by the family of
 * the system; on NT the printer's driver data are first asked for the name it was installed under,
 * and whether there is one decides between the machine's and the user's part.
 */
#include "ui/util/registry/PrinterKeys.h"

#include "driver/settings/PrinterKey.h"
#include "ui/util/options/QnlProduct.h"
#include "ui/util/registry/RegistryValues.h"

namespace kiv {
namespace {

constexpr char kPrinters[] = "SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\";
constexpr char kDriverData[] = "PrinterDriverData";

// Empty for printers that the product did not install.
CString getNameAtInstallation(const CString& printer) {
  CRegistry data;
  if (!data.Open(HKEY_LOCAL_MACHINE, kPrinters + printer + "\\" + kDriverData, 0, KEY_READ)) return {};
  // A value that cannot be read gives the same empty name as a missing key.
  return readText(data, PrinterKey::kNameOfKey, 256).value_or("");
}

// Driver data have a place of their own beside the windows' settings.
CString below(const CString& printerKey, const CString& subKey) {
  // "TSA" ends up as \GUI\TSA under the printer's key, "PrinterDriverData" directly below it.
  return printerKey + (subKey == kDriverData ? "\\" : "\\GUI\\") + subKey;
}

RegistryPlace SetWin9xKey(const CString& printer, const CString& subKey) {
  return {HKEY_LOCAL_MACHINE,
          below("System\\CurrentControlSet\\control\\Print\\Printers\\" + printer, subKey)};
}

RegistryPlace SetWinNTKey(const CString& printer, const CString& subKey) {
  CString name = getNameAtInstallation(printer);
  if (name.IsEmpty()) return {HKEY_CURRENT_USER, "Printers\\" + printer + "\\GUI\\" + subKey};
  return {HKEY_LOCAL_MACHINE,
          below(QnlProduct().getText("IDO_OEM_INKJET_IDENT") + "\\IJPrtSettings\\" + name, subKey)};
}

}  // namespace

RegistryPlace GetOSKey(const CString& printer, const CString& subKey) {
  return CRegistry::GetOSPlatform() == CRegistry::kWin9xFamily ? SetWin9xKey(printer, subKey)
                                                               : SetWinNTKey(printer, subKey);
}

RegistryPlace GetAIOKey(const CString& subKey) {
  QnlProduct product;
  return {HKEY_LOCAL_MACHINE,
          product.getText("IDO_OEM_INKJET_IDENT") + "\\" + product.getText("IDO_MODEL") + "\\" + subKey};
}

}  // namespace kiv
