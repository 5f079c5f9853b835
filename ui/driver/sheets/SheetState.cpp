/*
 * Gathers what a settings sheet works on and takes it through the preferences dialog. The
 * constructor reads names and settings from the spooler; edit() adds what the registry knows of
 * port and cartridges, converts the record to the dialog's form and, after a yes, back again.
 */
#include "ui/driver/sheets/SheetState.h"

#include "driver/settings/Alignment.h"
#include "driver/settings/DevModeOperations.h"
#include "framework/base/StringBuilder.h"
#include "ui/driver/PrinterInfo.h"

namespace kiv {

SheetState::SheetState(HANDLE printer, const DEVMODEW* wishes) : printer(printer) {
  // Lives only in this constructor, so the names are copied out of it as strings.
  const PrinterInfo info(printer);
  printerName = toNarrowString(std::u16string(info->pPrinterName));
  portName = toNarrowString(std::u16string(info->pPortName));
  record = GetPrinterDevMode(info, wishes);
}

bool SheetState::edit() {
  const std::string path = findSettingsKey(textOf(record.registryBase), printer);
  PrinterKey key(path);
  STATUSINFO status{};
  status.iStatus = STATUSINFO::kReady;
  // Without an entry the printer counts as bidirectional.
  status.iMedia =
      static_cast<int>(PrinterKey(path + "\\GUI\\TSA").getNumber(PrinterKey::kIsBidirectional, 1));
  PORTINFO port{};
  // Until the status program has looked at the printer, its port says what it can.
  port.iPortType = key.getNumber(PrinterKey::kPortType,
                                 portName.starts_with("USB") ? PORTINFO::kUsb : PORTINFO::kNeverSeen);
  port.iBidiLevel = 2;
  // A longer number is cut. The last byte stays zero from the initialization above.
  key.getText(PrinterKey::kSerialNumber).copy(port.SerialNumber, sizeof port.SerialNumber - 1);
  INKINFO ink{};
  // Cartridges that were never recorded are taken to be the usual ones.
  ink.iLogCartID1 = key.getNumber(PrinterKey::kCartridge1, kUsualCartridges[0]);
  ink.iLogCartID2 = key.getNumber(PrinterKey::kCartridge2, kUsualCartridges[1]);

  LCDEVMODE settings = DevModeToPrefs(record, printerName);
  // The dialog works on a copy, so `record` is untouched when the person cancels.
  if (!preferences.edit(settings, status, port, ink)) return false;
  PrefsToDevMode(settings, record);
  return true;
}

}  // namespace kiv
