#include "ui/driver/sheets/SheetState.h"

#include "driver/settings/DevModeOperations.h"
#include "driver/settings/PrinterKey.h"
#include "framework/base/StringBuilder.h"
#include "ui/driver/PrinterInfo.h"

namespace kiv {

SheetState::SheetState(HANDLE printer, const DEVMODEW* wishes) : printer(printer) {
  const PrinterInfo info(printer);
  printerName = toNarrowString(std::u16string(info->pPrinterName));
  portName = toNarrowString(std::u16string(info->pPortName));
  record = GetPrinterDevMode(info, wishes);
}

bool SheetState::edit() {
  const std::string path = findSettingsKey(textOf(record.registryBase), printer);
  PrinterKey key(path);
  STATUSINFO status{};
  status.iStatus = 1;
  status.iMedia = static_cast<int>(PrinterKey(path + "\\GUI\\TSA").getNumber("Bidi", 1));
  PORTINFO port{};
  // Until the status program has looked at the printer, its port says what it can.
  port.iPortType = key.getNumber("PortType", portName.starts_with("USB") ? 3 : 10);
  port.iBidiLevel = 2;
  key.getText("SerialNumber").copy(port.SerialNumber, sizeof port.SerialNumber - 1);
  INKINFO ink{};
  ink.iLogCartID1 = key.getNumber("CartID1", 80);
  ink.iLogCartID2 = key.getNumber("CartID2", 48);

  LCDEVMODE settings = DevModeToPrefs(record, printerName);
  if (!preferences.edit(settings, status, port, ink)) return false;
  PrefsToDevMode(settings, record);
  return true;
}

}  // namespace kiv
