#include "ui/driver/PrinterEvents.h"

#include "driver/settings/DriverFiles.h"
#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"
#include "framework/settings/RegistryKey.h"
#include "framework/settings/SecurityEveryone.h"
#include "ui/driver/PrinterInfo.h"
#include "ui/driver/Product.h"

namespace kiv {
namespace {

class OpenPrinter {
public:
  explicit OpenPrinter(LPWSTR name) {
    PRINTER_DEFAULTSW defaults{nullptr, nullptr, PRINTER_ALL_ACCESS};
    if (!OpenPrinterW(name, &printer_, &defaults)) throwLastError("OpenPrinter::OpenPrinter()");
  }
  ~OpenPrinter() { ClosePrinter(printer_); }
  OpenPrinter(const OpenPrinter&) = delete;
  OpenPrinter& operator=(const OpenPrinter&) = delete;
  operator HANDLE() const { return printer_; }

private:
  HANDLE printer_;
};

void setText(HANDLE printer, std::u16string name, std::u16string text, bool withEnd) {
  const DWORD code = SetPrinterDataW(printer, name.data(), REG_SZ, reinterpret_cast<LPBYTE>(text.data()),
                                     static_cast<DWORD>((text.size() + withEnd) * sizeof(WCHAR)));
  if (code != ERROR_SUCCESS)
    throw Win32Exception("setText() SetPrinterData", static_cast<int>(code), SourcePlace::here());
}

/// Makes a key that no printer has yet, which all users may write: status programs keep there what they learn. Printers can be
/// renamed, so it has a name of its own: OFN1, OFN11, OFN111...
std::string makePrinterKey(const std::string& registryBase) {
  const RegistryKey all = RegistryKey::secured(registryBase + "\\IjPrtSettings");
  SecurityEveryone everyone(true);
  char keyClass[] = "SW?";
  for (std::string name = "OFN1";; name += '1') {
    HKEY opened;
    DWORD disposition;
    const LONG code = RegCreateKeyExA(all.getHandle(), name.c_str(), 0, keyClass, REG_OPTION_NON_VOLATILE,
                                      KEY_WRITE, everyone.getSecurityAttributes(), &opened, &disposition);
    if (code != ERROR_SUCCESS) throw Win32Exception("makePrinterKey()", code, SourcePlace::here());
    RegCloseKey(opened);
    // Another printer that is being added may look for one at the same time: it belongs to who made it.
    if (disposition == REG_CREATED_NEW_KEY) return name;
  }
}

}  // namespace

void installPrinter(LPWSTR name) {
  const OpenPrinter printer(name);
  const ProductFacts facts = loadProductFacts();
  PrinterInfo info(printer);
  const DriverDevMode record = GetPrinterDevMode(info, facts);

  setText(printer, u"WVTX TITLE", toWideString(DriverFiles::own().prefix) + u"WVTX - ", false);
  setText(printer, u"OriginalFriendlyName", toWideString(makePrinterKey(record.registryBase)), true);
  if (!info->pPrintProcessor || !*info->pPrintProcessor) return;
  std::u16string processor = toWideString(getPrintProcessorName(facts)), datatype = u"QEMF";
  info->pPrintProcessor = processor.data();
  info->pDatatype = datatype.data();
  if (!SetPrinterW(printer, 2, reinterpret_cast<LPBYTE>(info.operator->()), 0))
    throwLastError("installPrinter() SetPrinter");
}

}  // namespace kiv
