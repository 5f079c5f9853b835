/*
 * Builds the driver's device from the wanted settings and the printer, and decides which kind of
 * document it starts with. It also turns handles back into devices, and names the spool type, for
 * which it may still change the kind of document. A device that can't be completed raises an
 * exception and is destroyed.
 */
#include "driver/device/Pdev.h"

#include <winspool.h>
#include <winuser.h>

#include <vector>

#include "driver/device/DeviceInfo.h"
#include "driver/journal/JournalDocument.h"
#include "driver/render/RenderedDocument.h"
#include "driver/settings/PrinterData.h"
#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"

namespace kiv {
namespace {

std::string getPrinterName(HANDLE printer) {
  constexpr DWORD kNames = 4;
  DWORD size = 0;
  GetPrinterW(printer, kNames, nullptr, 0, &size);
  // The first call only asks for the size. The buffer is made of whole records so that it is
  // aligned for one, and the extra one makes up for the division rounding down. The name lies in
  // this buffer, so it is copied before the buffer goes.
  std::vector<PRINTER_INFO_4W> record(size / sizeof(PRINTER_INFO_4W) + 1);
  if (!GetPrinterW(printer, kNames, reinterpret_cast<BYTE*>(record.data()), size, &size))
    throwLastError("the printer has no name");
  return toNarrowString(record[0].pPrinterName);
}

/// The printer's name, behind a text that is known since the printer was set up.
std::string getProgressTitle(HANDLE printer) {
  const auto data = readPrinterData(printer, "WVTX TITLE");
  if (!data) throw Win32Exception("the printer was never set up", ERROR_FILE_NOT_FOUND);
  const std::string title = data->text();
  // An empty text is no error, unlike a missing one: the title then stays empty, without the
  // printer's name.
  return title.empty() ? "" : title + getPrinterName(printer);
}

}  // namespace

std::unique_ptr<PDEV> PDEV::make(const DEVMODEW* settings, LPCWSTR port, HANDLE printer) {
  const auto setup = settings ? PageSetup::from(*settings) : std::nullopt;
  if (!setup) throw Win32Exception("no page can be like that", ERROR_INVALID_PARAMETER);
  std::unique_ptr<PDEV> device(new PDEV(*setup, printer));
  device->portName = port ? toNarrowString(port) : "None";
  device->progressTitle = getProgressTitle(printer);
  device->palette.reset(makePalette(*setup));
  if (!device->palette) throwLastError("no palette");
  // The document comes last, because a RenderedDocument is given the device and should find its
  // setup and palette in place.
  if (setup->printPath == DriverDevMode::kJournal)
    device->document = std::make_unique<JournalDocument>(printer);
  else
    device->document = std::make_unique<RenderedDocument>(*device);
  return device;
}

PDEV* PDEV::from(DHPDEV device) {
  auto* known = static_cast<PDEV*>(device);
  // The mark tells a device of this driver from another pointer; null fails in the same way.
  if (known && known->mark == kMark) return known;
  SetLastError(ERROR_INVALID_PARAMETER);
  return nullptr;
}

std::u16string_view PDEV::chooseDatatype() {
  if (setup.isOnePage || setup.source == kProgramsOwnBin) {
    // One-page jobs and those from the program's own bin can't stay journals, whatever the print
    // path. The journal is destroyed here, along with what it holds.
    if (document->isJournal()) document = std::make_unique<RenderedDocument>(*this);
  } else if (setup.printPath == DriverDevMode::kMetafile ||
             setup.printPath == DriverDevMode::kOtherPrintProcessor) {
    // The empty type makes DrvQuerySpoolType answer FALSE.
    return {};
  }
  return document->datatype();
}

}  // namespace kiv
