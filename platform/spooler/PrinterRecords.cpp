/*
 * Tells what a printer is, changes it, adds it and deletes it. The registry holds the state: a
 * handle gives only the name, and the printer is looked up anew in each call. To answer, give
 * fills a record with a describe function and delivers it. To change or add, refusal checks the
 * record, store writes it and prepare brings in the driver and the settings, in this order, so
 * that the driver meets a printer that is already registered. After that the spooler is told to
 * look again.
 */
#include <cstring>

#include "platform/base/Root.h"
#include "platform/include/winddiui.h"
#include "platform/include/winspool.h"
#include "platform/spooler/OpenPrinter.h"
#include "platform/spooler/PrintKey.h"
#include "platform/spooler/Records.h"
#include "platform/spooler/StoredSettings.h"
#include "platform/spooler/narrow.h"

using namespace platform;

namespace {

DWORD attributesOf(const PrinterSettings& printer) {
  DWORD byItself = PRINTER_ATTRIBUTE_LOCAL | (printer.share.empty() ? 0 : PRINTER_ATTRIBUTE_SHARED);
  // A number stored in the registry goes before the computed one. Without it, a printer with a
  // share name is local and shared, and one without is only local.
  return MachineKey(printerPath(printer.name)).number("Attributes", byItself);
}

template <class Record>
using WideRecords = Records<Record, WCHAR>;

void describe(WideRecords<PRINTER_INFO_2W>& records, const PrinterSettings& printer) {
  using Record = PRINTER_INFO_2W;
  MachineKey key(printerPath(printer.name));
  records.add().Attributes = attributesOf(printer);
  const std::pair<LPWSTR Record::*, std::string> kTexts[] = {
      {&Record::pPrinterName, printer.name},
      {&Record::pShareName, printer.share},
      {&Record::pPortName, printer.port},
      {&Record::pDriverName, printer.driver},
      {&Record::pComment, key.text("Description")},
      {&Record::pLocation, key.text("Location")},
      {&Record::pPrintProcessor, printer.processor},
      {&Record::pDatatype, printer.datatype},
      {&Record::pParameters, ""},
      {&Record::pSepFile, ""},
  };
  for (auto& [place, text] : kTexts) records.text(place, toUtf16(text));
  std::string settings = userSettings(printer.name);
  // The user's own settings go before the printer's. Only when both are empty does pDevMode get
  // nothing.
  if (settings.empty()) settings = printerSettings(printer.name);
  if (!settings.empty()) records.part(&Record::pDevMode, settings);
}

void describe(WideRecords<PRINTER_INFO_4W>& records, const PrinterSettings& printer) {
  records.add().Attributes = attributesOf(printer);
  records.text(&PRINTER_INFO_4W::pPrinterName, toUtf16(printer.name));
}

// Levels 8 and 9 differ only in whose settings they show, so the function that fetches them is a
// template argument. This fits level 9 because PRINTER_INFO_9W is the same type as
// PRINTER_INFO_8W; give takes only a function for exactly its own record.
template <std::string (*settingsOf)(const std::string&)>
void describeSettings(WideRecords<PRINTER_INFO_8W>& records, const PrinterSettings& printer) {
  records.add();
  if (std::string settings = settingsOf(printer.name); !settings.empty())
    records.part(&PRINTER_INFO_8W::pDevMode, settings);
}

template <class Record, void (*describe)(WideRecords<Record>&, const PrinterSettings&)>
BOOL give(const PrinterSettings& printer, LPBYTE buffer, DWORD size, LPDWORD needed) {
  WideRecords<Record> records;
  describe(records, printer);
  return records.deliver(buffer, size, needed);
}

void tellSpooler() {
  SpoolerCall again(SpoolerRequest::kLookAgain);  // when it does not run, it finds the printer later
}

DWORD store(MachineKey key, const PRINTER_INFO_2W& record) {
  const std::pair<const char*, LPWSTR> kTexts[] = {
      {"Port", record.pPortName},
      {"Share Name", record.pShareName},
      {"Printer Driver", record.pDriverName},
      {"Print Processor", record.pPrintProcessor},
      {"Datatype", record.pDatatype},
      {"Description", record.pComment},
      {"Location", record.pLocation},
  };
  // The parameters and the separator file are not kept, and describe gives them back as empty
  // texts. The record's pDevMode is left to prepare.
  for (auto& [value, text] : kTexts) key.set(value, narrow(text));
  // 0 leaves a stored number as it is; where there is none, attributesOf goes on computing it.
  if (record.Attributes) key.set("Attributes", record.Attributes);
  return key.code();
}

/// What is wrong with a printer that shall be so.
DWORD refusal(const std::string& name, const PRINTER_INFO_2W& record) {
  std::string driver = narrow(record.pDriverName), share = narrow(record.pShareName);
  if (!isAdministrator()) return ERROR_ACCESS_DENIED;
  // A backslash would put the printer's key below another one. A comma sets apart what else can be
  // opened by name, such as ",XcvPort " with a port or "PRINTER,Port".
  if (name.empty() || name.find_first_of("\\,") != name.npos) return ERROR_INVALID_PRINTER_NAME;
  if (narrow(record.pPortName).empty()) return ERROR_UNKNOWN_PORT;
  // A printer may do without a driver, but one that is named must be registered.
  if (!driver.empty() && !PrinterDriver::find(driver)) return ERROR_UNKNOWN_PRINTER_DRIVER;
  return ERROR_SUCCESS;
}

/// With a driver that it had not before, a printer gets that one's settings; what the caller wants comes over them.
DWORD prepare(const std::string& name, const PRINTER_INFO_2W& record, const std::string& driverBefore) {
  std::string driver = narrow(record.pDriverName);
  // A driver that stays the same is not asked again, for its first settings would replace those in
  // use.
  if (!driver.empty() && driver != driverBefore)
    if (DWORD code = prepareWithDriver(name, driver)) return code;
  return record.pDevMode ? setPrinterSettings(name, bytesOf(*record.pDevMode)) : DWORD{ERROR_SUCCESS};
}

DWORD change(const PrinterSettings& printer, const PRINTER_INFO_2W& record) {
  const std::string name = narrow(record.pPrinterName);
  // Documents that wait and all users' settings go by the name.
  if (!name.empty() && foldCase(name) != foldCase(printer.name)) return ERROR_NOT_SUPPORTED;
  if (DWORD code = refusal(printer.name, record)) return code;
  // Fetched before prepare can write over them, so that they can be put back if the driver refuses
  // the printer.
  const std::string settings = printerSettings(printer.name);
  if (DWORD code = store(MachineKey::create(printerPath(printer.name)), record)) return code;
  DWORD code = prepare(printer.name, record, printer.driver);
  if (code) {  // a driver that has refused the printer is asked again next time
    MachineKey::create(printerPath(printer.name)).set("Printer Driver", printer.driver);
    setPrinterSettings(printer.name, settings);
  }
  return code;
}

}  // namespace

BOOL WINAPI GetPrinterW(HANDLE handle, DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed) {
  auto opened = find<OpenedPrinter>(handle);
  if (!opened) return FALSE;
  if (!needed) return fail(ERROR_INVALID_PARAMETER);
  *needed = 0;
  PrinterSettings printer = findPrinter(opened->name);
  if (!printer) return fail(ERROR_INVALID_PRINTER_NAME);
  switch (level) {
    case 2:
      // The record type picks the overload of describe, so levels 2 and 4 can name the same
      // function.
      return give<PRINTER_INFO_2W, describe>(printer, buffer, size, needed);
    case 4:
      return give<PRINTER_INFO_4W, describe>(printer, buffer, size, needed);
    case 8:
      return give<PRINTER_INFO_8W, describeSettings<printerSettings>>(printer, buffer, size, needed);
    case 9:
      return give<PRINTER_INFO_9W, describeSettings<userSettings>>(printer, buffer, size, needed);
    default:
      return fail(ERROR_INVALID_LEVEL);
  }
}

BOOL WINAPI SetPrinterW(HANDLE handle, DWORD level, LPBYTE record, DWORD command) {
  auto opened = find<OpenedPrinter>(handle);
  if (!opened) return FALSE;
  if (!record || command) return fail(ERROR_INVALID_PARAMETER);
  PrinterSettings printer = findPrinter(opened->name);
  if (!printer) return fail(ERROR_INVALID_PRINTER_NAME);
  DWORD code = ERROR_SUCCESS;
  // Called only for levels 8 and 9, since at other levels the record has another form. A null
  // pDevMode becomes an empty text, the same that DeletePrinter passes to be rid of a user's
  // settings.
  auto settings = [&] {
    auto* given = reinterpret_cast<const PRINTER_INFO_8W*>(record)->pDevMode;
    return given ? bytesOf(*given) : std::string();
  };
  switch (level) {
    case 2:
      code = change(printer, *reinterpret_cast<const PRINTER_INFO_2W*>(record));
      // Told after a failure too, because change may have written some values before it failed.
      tellSpooler();
      break;
    case 7:
      break;
    case 8:
      // Settings of the printer itself take an administrator; a user's own, at level 9, do not.
      code = isAdministrator() ? setPrinterSettings(printer.name, settings()) : ERROR_ACCESS_DENIED;
      break;
    case 9:
      code = setUserSettings(printer.name, settings());
      break;
    default:
      code = ERROR_INVALID_LEVEL;
  }
  return code ? fail(code) : TRUE;
}

HANDLE WINAPI AddPrinterW(LPWSTR, DWORD level, LPBYTE buffer) {
  if (level != 2) return fail<HANDLE>(ERROR_INVALID_LEVEL);
  auto* record = reinterpret_cast<const PRINTER_INFO_2W*>(buffer);
  if (!record) return fail<HANDLE>(ERROR_INVALID_PARAMETER);
  std::string name = narrow(record->pPrinterName);
  if (DWORD code = refusal(name, *record)) return fail<HANDLE>(code);
  // Must come before anything is written: a failure further down deletes the whole key, which
  // would then be that of the printer already there.
  if (findPrinter(name)) return fail<HANDLE>(ERROR_PRINTER_ALREADY_EXISTS);
  DWORD code = store(MachineKey::create(printerPath(name)), *record);
  // With no driver before, any driver named counts as new and gets to prepare the printer. Without
  // one, only the caller's pDevMode is stored.
  if (!code) code = prepare(name, *record, "");
  if (code) {
    // Takes back all that store and prepare have put into the key, so the name is free for another
    // try.
    deleteMachineKey(printerPath(name));
    return fail<HANDLE>(code);
  }
  tellSpooler();
  HANDLE printer;
  return OpenPrinterW(record->pPrinterName, &printer, nullptr) ? printer : nullptr;
}

BOOL WINAPI DeletePrinter(HANDLE handle) {
  auto opened = find<OpenedPrinter>(handle);
  if (!opened) return FALSE;
  if (!isAdministrator()) return fail(ERROR_ACCESS_DENIED);
  if (!findPrinter(opened->name)) return fail(ERROR_INVALID_PRINTER_NAME);
  // The driver hears of it while the printer's key still exists. Its answer is not looked at, so
  // it cannot keep the printer from being deleted.
  if (DriverForPrograms* driver = opened->driver())
    driver->call<DrvPrinterEventFunction>("DrvPrinterEvent", TRUE, toUtf16(opened->name).data(),
                                          PRINTER_EVENT_DELETE, DWORD{0}, LPARAM{0});
  setUserSettings(opened->name, "");  // the next printer of that name may be quite another one
  DWORD code = deleteMachineKey(printerPath(opened->name));
  tellSpooler();
  return code ? fail(code) : TRUE;
}
