/*
 * Makes the property page that shows the printer's model, port, trays, duplex unit and most
 * copies. The address of the PrinterInfo travels in the page's lParam to WM_INITDIALOG, where the
 * controls are filled once; nothing is changed or read back.
 */
#include "ui/driver/sheets/DevicePage.h"

#include <winuser.h>

#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"
#include "ui/driver/StringLibrary.h"
#include "ui/driver/strings/resource.h"

namespace kiv {
namespace {

void describe(HWND window, const PrinterInfo& printer) {
  // Without wishes, so the page shows what the printer itself has stored.
  const DriverDevMode settings = GetPrinterDevMode(printer);
  auto set = [&](int control, const std::string& text) { SetDlgItemTextA(window, control, text.c_str()); };
  set(IDC_DEVICE_MODEL, toNarrowString(std::u16string(printer->pDriverName)));
  set(IDC_DEVICE_PORT, toNarrowString(std::u16string(printer->pPortName)));
  set(IDC_DEVICE_TRAYS, std::to_string(settings.bins.all().size()));
  set(IDC_DEVICE_DUPLEX, settings.hasDuplex ? "Yes" : "No");
  set(IDC_DEVICE_COPIES, std::to_string(settings.mostCopies));
}

INT_PTR CALLBACK procedure(HWND window, UINT message, WPARAM, LPARAM lParam) {
  if (message != WM_INITDIALOG) return FALSE;
  // The system calls this procedure, and no exception may pass through its code.
  guard([&] {
    describe(window,
             *reinterpret_cast<const PrinterInfo*>(reinterpret_cast<PROPSHEETPAGEA*>(lParam)->lParam));
  });
  return TRUE;
}

}  // namespace

HPROPSHEETPAGE makeDevicePage(const PrinterInfo& printer) {
  PROPSHEETPAGEA page{};
  page.dwSize = sizeof page;
  // The template lies in the library of texts, which must be loaded by now and stay so while the
  // page is there.
  page.hInstance = StringLibrary::handle();
  page.pszTemplate = MAKEINTRESOURCEA(IDD_DEVICE);
  page.pfnDlgProc = procedure;
  // The dialog is only created when the page is first shown, which can be long after this function
  // has returned.
  page.lParam = reinterpret_cast<LPARAM>(&printer);
  return CreatePropertySheetPageA(&page);
}

}  // namespace kiv
