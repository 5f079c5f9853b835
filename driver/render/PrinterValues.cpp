/*
 * Gathers what is stored about a printer: its recorded state, read in one go at construction, and
 * the path of its colour library.
 */
#include "driver/render/PrinterValues.h"

#include <cstring>

#include "driver/settings/Country.h"
#include "driver/settings/DriverFiles.h"
#include "driver/settings/PrinterData.h"

namespace kiv {

PrinterValues::PrinterValues(const DriverDevMode& settings, HANDLE printer) {
  const std::string path = findSettingsKey(textOf(settings.registryBase), printer);
  PrinterKey key(path);
  isSetUp = static_cast<bool>(key);
  if (isSetUp) cartridges = readCartridges(key);
  media = static_cast<int>(key.getNumber(PrinterKey::kMedia1));
  secondMedia = static_cast<int>(key.getNumber(PrinterKey::kMedia2));
  selectedTray = static_cast<int>(key.getNumber(PrinterKey::kTray));
  serialNumber = key.getText(PrinterKey::kSerialNumber);
  baseId = key.getNumber(PrinterKey::kBaseId);
  // Has to follow the cartridges, because they decide which stored alignment an item gets.
  alignments = readAlignments(key, cartridges);
  // Kept under the model's name and not under this printer's path, so it needs a key of its own.
  detectsEdges = PrinterKey(textOf(settings.registryBase) + '\\' + textOf(settings.modelName))
                     .getNumber(PrinterKey::kDetectsEdges) != 0;
  completesInColour = PrinterKey(path + "\\GUI\\RLQ").getNumber(PrinterKey::kCompletesInColour) == 1;
}

std::string findColourLibrary(const DriverDevMode& settings, HANDLE printer) {
  const auto chosen = readPrinterData(printer, "Color DLL");
  if (chosen && !chosen->text().empty()) return DriverFiles::own().folder + chosen->text();
  DWORD number = 0;
  // One to four bytes are laid over a zeroed number, lowest first: a single byte 5 gives CLR5. A
  // missing, empty or longer value leaves the choice to the scanner job or the country.
  if (chosen && chosen->type != REG_SZ && !chosen->bytes.empty() && chosen->bytes.size() <= sizeof number)
    std::memcpy(&number, chosen->bytes.data(), chosen->bytes.size());
  else
    number = settings.scannerJob ? 4 : static_cast<DWORD>(Country::ofUser().region);
  return DriverFiles::own().path("CLR") + std::to_string(number);
}

}  // namespace kiv
