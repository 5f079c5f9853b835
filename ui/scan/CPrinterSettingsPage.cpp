/*
 * Fills the printer's fields with one fixed text, without asking the system for its printers, and
 * names the job "Tultest" until someone types another name.
 */
#include "ui/scan/CPrinterSettingsPage.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CPrinterSettingsPage, SubPage)
  ON_BN_CLICKED(IDC_PRINTER_OK, &CPrinterSettingsPage::OnReturn)
  ON_BN_CLICKED(IDC_PRINTER_CANCEL, &CPrinterSettingsPage::OnRestore)
END_MESSAGE_MAP()

void CPrinterSettingsPage::restore() {
  constexpr char kPrinter[] = "Quenlor V2400 Series";
  offer(IDC_PRINTERS, {kPrinter});
  for (int field : {IDC_PRINTER_NAME, IDC_PRINTER_DRIVER, IDC_PRINTER_PORT}) replaceText(field, kPrinter);
  replaceText(IDC_JOB_NAME, "Tultest");
}

}  // namespace kiv
