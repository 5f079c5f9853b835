#pragma once
// The settings of "Office", a printer with two trays in an American office, as its driver makes them.

#include <cstring>

#include "driver/settings/DevModeOperations.h"
#include "platform/computer/Computer.h"
#include "platform/computer/TestKey.h"

namespace kiv {

/// The libraries lie in the driver's folder. The test program has to NEED pcfg_office and cfg.
inline ProductFacts installOfficeFacts() {
  auto& computer = platform::Computer::own();
  computer.deliver("modules/pcfg_office.dll", "../driver/vr__pcfg.dll");
  computer.deliver("modules/cfg.dll", "../driver/vr__cfg.dll");
  TestKey user("Control Panel\\International", HKEY_CURRENT_USER);
  user.set("iCountry", "1");
  user.set("Locale", "00000409");
  return ProductFacts("C:\\WINDOWS\\driver\\", "vr__");
}

inline DriverDevMode makeOfficePrinter(const ProductFacts& facts) {
  DriverDevMode printer{};
  std::strcpy(printer.modelName, "Vorn X100 Series");
  BuildDefaultDevMode(printer, facts);
  std::char_traits<WCHAR>::copy(printer.general.dmDeviceName, u"Office", 6);
  printer.availableMemory = 64 << 20;
  printer.printPath = DriverDevMode::kJournal;
  DEVMODEW nothing{};
  MergeDevMode(printer, nothing);
  return printer;
}

}  // namespace kiv
