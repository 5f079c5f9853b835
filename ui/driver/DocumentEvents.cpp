#include "ui/driver/DocumentEvents.h"

#include <cstring>
#include <string>
#include <string_view>

#include "driver/settings/DevModeOperations.h"
#include "driver/settings/Escapes.h"
#include "framework/base/Lowercase.h"
#include "framework/base/StringBuilder.h"
#include "ui/driver/DocumentStages.h"
#include "ui/driver/Product.h"

namespace kiv {
namespace {

bool isSameText(const WCHAR* text, const std::string& other) {
  return text && toLower(toNarrowString(std::u16string(text))) == toLower(other);
}

/// What prints the document.
BYTE findPrintPath(const DriverDevMode& record, const PrinterInfo& printer) {
  if (record.printPath == DriverDevMode::kRendering) return record.printPath;
  const DEVMODEW& general = record.general;
  if (general.dmPaperSize < 0 || general.dmDefaultSource == kProgramsOwnBin) return DriverDevMode::kRaw;
  if (printer->Attributes & (PRINTER_ATTRIBUTE_QUEUED | PRINTER_ATTRIBUTE_RAW_ONLY) ||
      !isSameText(printer->pPrintProcessor, getPrintProcessorName()))
    return DriverDevMode::kOtherPrintProcessor;
  if (isSameText(printer->pDatatype, "QEMF")) return DriverDevMode::kJournal;
  if (isSameText(printer->pDatatype, "NT EMF 1.008")) return DriverDevMode::kMetafile;
  return DriverDevMode::kRaw;
}

/// People choose the edge at which they turn the sheet; the printer thinks of the sheet as it goes through. It differs
/// where the page lies on its side, and that again with some numbers of pages on a sheet. A poster's sheets lie side by
/// side, so their backs stay empty.
SHORT findBinding(const DriverDevMode& record) {
  const LCDEVMODE& preferences = record.preferences;
  const SHORT chosen = record.general.dmDuplex;
  if (preferences.dmJFOption == LCDEVMODE::kBooklet) return DMDUP_HORIZONTAL;
  if (preferences.dmJFOption == LCDEVMODE::kPoster ||
      (chosen != DMDUP_VERTICAL && chosen != DMDUP_HORIZONTAL))
    return DMDUP_SIMPLEX;
  const LONG pages = preferences.dmNupPages;
  const bool isUpright =
      preferences.dmJFOption != LCDEVMODE::kSeveralPages || pages == 4 || pages == 9 || pages == 16;
  const SHORT turned = isUpright ? DMORIENT_LANDSCAPE : DMORIENT_PORTRAIT;
  if (record.general.dmOrientation != turned) return chosen;
  return chosen == DMDUP_VERTICAL ? DMDUP_HORIZONTAL : DMDUP_VERTICAL;
}

int CALLBACK addFontName(const LOGFONTW* font, const TEXTMETRICW*, DWORD type, LPARAM names) {
  if (type & DEVICE_FONTTYPE && !(type & TRUETYPE_FONTTYPE)) return 1;
  reinterpret_cast<std::u16string*>(names)->append(font->lfFaceName, std::size(font->lfFaceName));
  return 1;
}

}  // namespace

std::unique_ptr<DriverDevMode> makeSettings(HANDLE printer, const DEVMODEW* wishes) {
  const PrinterInfo info(printer);
  auto record = std::make_unique<DriverDevMode>(GetPrinterDevMode(info, wishes));
  DEVMODEW& general = record->general;
  record->printPath = findPrintPath(*record, info);
  record->geometry =
      ComputePageGeometry(Paper::get(general.dmPaperSize), *record, general.dmOrientation, record->quality);
  general.dmDuplex = findBinding(*record);
  MEMORYSTATUS memory{};
  memory.dwLength = sizeof memory;
  GlobalMemoryStatus(&memory);
  record->availableMemory = static_cast<DWORD>(memory.dwAvailPhys);
  return record;
}

void sendFontNames(HDC dc) {
  if (!isAnswered(dc, ISQEMFESC) || !isAnswered(dc, SENDFONTNAMEESC) || !isJournaling(dc)) return;
  std::u16string names;
  EnumFontFamiliesW(dc, nullptr, addFontName, reinterpret_cast<LPARAM>(&names));
  ExtEscape(dc, SENDFONTNAMEESC, static_cast<int>(names.size() * sizeof(WCHAR)),
            reinterpret_cast<LPCSTR>(names.data()), 0, nullptr);
}

}  // namespace kiv
