#include <algorithm>

#include "platform/base/Root.h"
#include "platform/include/compstui.h"
#include "platform/include/fileapi.h"
#include "platform/include/winddiui.h"
#include "platform/include/winspool.h"
#include "platform/spooler/OpenPrinter.h"
#include "platform/spooler/PrintKey.h"
#include "platform/spooler/Records.h"
#include "platform/spooler/narrow.h"

using namespace platform;

namespace {

constexpr char kEnvironment[] = "Windows NT x86";
constexpr DWORD kVersion = 3;

bool isOwnEnvironment(LPCWSTR environment) {
  return !environment || !*environment || foldCase(fromUtf16(environment)) == foldCase(kEnvironment);
}

/// Drivers' files lie in one folder, whatever path stands before their names.
std::string fileName(LPCWSTR path) {
  std::string name = narrow(path);
  return name.substr(name.rfind('\\') + 1);
}

/// All files in the drivers' folder that begin like that one, as one brand's do, but for those given.
std::string siblingsOf(const std::string& file, std::initializer_list<std::string> others) {
  constexpr size_t kPrefix = 4;
  std::string found;
  WIN32_FIND_DATAA entry;
  HANDLE search = FindFirstFileA((kDriverFolder + file.substr(0, kPrefix) + '*').c_str(), &entry);
  for (BOOL isThere = search != INVALID_HANDLE_VALUE; isThere; isThere = FindNextFileA(search, &entry)) {
    auto isSame = [&](const std::string& other) { return foldCase(other) == foldCase(entry.cFileName); };
    if (std::ranges::none_of(others, isSame)) found.append(entry.cFileName).push_back('\0');
  }
  if (search != INVALID_HANDLE_VALUE) FindClose(search);
  return found;
}

std::string textsOf(LPCWSTR texts) {
  std::string all;
  for (; texts && *texts; texts += std::u16string_view(texts).size() + 1) all += fromUtf16(texts) + '\0';
  return all;
}

/// Answers a code.
DWORD store(const PrinterDriver& driver) {
  MachineKey key = MachineKey::create(printPath(kDriversKey + driver.name));
  key.set("Version", kVersion).set("Dependent Files", REG_MULTI_SZ, driver.others + '\0');
  const std::pair<const char*, const std::string&> kTexts[] = {
      {"Driver", driver.drawing},  {"Configuration File", driver.forPrograms},
      {"Data File", driver.data},  {"Help File", driver.help},
      {"Monitor", driver.monitor}, {"Datatype", driver.datatype}};
  for (const auto& [value, text] : kTexts) key.set(value, text);
  return key.code();
}

void tellPrinters(const PrinterDriver& driver, const DriverForPrograms& library) {
  for (auto& printer : allPrinters()) {
    if (foldCase(printer.driver) != foldCase(driver.name)) continue;
    std::u16string name = toUtf16(printer.name), folder = toUtf16(kDriverFolder);
    DRIVER_UPGRADE_INFO_1W upgrade{name.data(), folder.data()};
    library.call<DrvUpgradePrinterFunction>("DrvUpgradePrinter", TRUE, DWORD{1},
                                            reinterpret_cast<LPBYTE>(&upgrade));
  }
}

template <class Record>
void describe(Records<Record, WCHAR>& records, const PrinterDriver& driver) {
  auto path = [](const std::string& file) { return toUtf16(file.empty() ? file : kDriverFolder + file); };
  records.add().cVersion = kVersion;
  records.text(&Record::pName, toUtf16(driver.name));
  records.text(&Record::pEnvironment, toUtf16(kEnvironment));
  records.text(&Record::pDriverPath, path(driver.drawing));
  records.text(&Record::pDataFile, path(driver.data));
  records.text(&Record::pConfigFile, path(driver.forPrograms));
}

template <class Character>
BOOL giveFolder(bool isOwn, DWORD level, const std::basic_string<Character>& folder, LPBYTE path, DWORD size,
                LPDWORD needed) {
  if (!needed) return fail(ERROR_INVALID_PARAMETER);
  *needed = 0;
  if (!isOwn) return fail(ERROR_INVALID_ENVIRONMENT);
  if (level != 1) return fail(ERROR_INVALID_LEVEL);
  *needed = static_cast<DWORD>((folder.size() + 1) * sizeof(Character));
  if (size < *needed || !path) return fail(ERROR_INSUFFICIENT_BUFFER);
  std::memcpy(path, folder.c_str(), *needed);
  return TRUE;
}

std::string folderOfAll() {
  std::string folder = kDriverFolder;
  return folder.substr(0, folder.size() - std::size("\\3\\") + 1);
}

}  // namespace

BOOL WINAPI GetPrinterDriverDirectoryA(LPSTR, LPSTR environment, DWORD level, LPBYTE path, DWORD size,
                                       LPDWORD needed) {
  bool isOwn = isOwnEnvironment(environment ? toUtf16(environment).c_str() : nullptr);
  return giveFolder(isOwn, level, folderOfAll(), path, size, needed);
}

BOOL WINAPI GetPrinterDriverDirectoryW(LPWSTR, LPWSTR environment, DWORD level, LPBYTE path, DWORD size,
                                       LPDWORD needed) {
  return giveFolder(isOwnEnvironment(environment), level, toUtf16(folderOfAll()), path, size, needed);
}

BOOL WINAPI AddPrinterDriverW(LPWSTR, DWORD level, LPBYTE record) {
  if (level != 2 && level != 3) return fail(ERROR_INVALID_LEVEL);
  auto* driver = reinterpret_cast<const DRIVER_INFO_3W*>(record);  // it begins like one of level 2
  if (!driver || !driver->pName || !driver->pDriverPath || !driver->pConfigFile)
    return fail(ERROR_INVALID_PARAMETER);
  if (!isOwnEnvironment(driver->pEnvironment)) return fail(ERROR_INVALID_ENVIRONMENT);
  std::string name = narrow(driver->pName), drawing = fileName(driver->pDriverPath),
              forPrograms = fileName(driver->pConfigFile);
  if (name.empty() || name.find('\\') != name.npos) return fail(ERROR_INVALID_PARAMETER);
  for (const std::string& file : {drawing, forPrograms})
    if (GetFileAttributesA((kDriverFolder + file).c_str()) == INVALID_FILE_ATTRIBUTES) return FALSE;

  const bool isLong = level == 3;
  const PrinterDriver added{
      .name = name,
      .drawing = drawing,
      .forPrograms = forPrograms,
      .data = fileName(driver->pDataFile),
      .help = isLong ? fileName(driver->pHelpFile) : "",
      .monitor = isLong ? narrow(driver->pMonitorName) : "",
      .datatype = isLong ? narrow(driver->pDefaultDataType) : "",
      .others = isLong ? textsOf(driver->pDependentFiles) : siblingsOf(forPrograms, {drawing, forPrograms})};
  // One that refuses is not listed, and what was there before stays as it was.
  if (!isAdministrator()) return fail(ERROR_ACCESS_DENIED);
  const DriverForPrograms library(added);
  if (!library) return FALSE;
  if (!library.call<DrvDriverEventFunction>("DrvDriverEvent", TRUE, DWORD{DRIVER_EVENT_INITIALIZE}, level,
                                            record, LPARAM{0}))
    return FALSE;
  if (DWORD code = store(added)) return fail(code);
  tellPrinters(added, library);
  return TRUE;
}

BOOL WINAPI GetPrinterDriverW(HANDLE handle, LPWSTR environment, DWORD level, LPBYTE buffer, DWORD size,
                              LPDWORD needed) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return FALSE;
  if (!needed) return fail(ERROR_INVALID_PARAMETER);
  *needed = 0;
  if (!isOwnEnvironment(environment)) return fail(ERROR_INVALID_ENVIRONMENT);
  if (level != 2 && level != 3) return fail(ERROR_INVALID_LEVEL);
  PrinterDriver driver = PrinterDriver::find(findPrinter(printer->name).driver);
  if (!driver) return fail(ERROR_UNKNOWN_PRINTER_DRIVER);
  if (level == 2) {
    Records<DRIVER_INFO_2W, WCHAR> records;
    describe(records, driver);
    return records.deliver(buffer, size, needed);
  }
  using Record = DRIVER_INFO_3W;
  Records<Record, WCHAR> records;
  describe(records, driver);
  records.text(&Record::pHelpFile, toUtf16(driver.help.empty() ? driver.help : kDriverFolder + driver.help));
  records.text(&Record::pDependentFiles, toUtf16(driver.others));
  records.text(&Record::pMonitorName, toUtf16(driver.monitor));
  records.text(&Record::pDefaultDataType, toUtf16(driver.datatype));
  return records.deliver(buffer, size, needed);
}

LONG WINAPI DocumentPropertiesW(HWND window, HANDLE handle, LPWSTR device, LPDEVMODEW output,
                                LPDEVMODEW input, DWORD mode) {
  constexpr LONG kFailed = -1;
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return kFailed;
  DriverForPrograms driver(PrinterDriver::find(findPrinter(printer->name).driver));
  if (!driver) return kFailed;
  auto* pages = driver.find<DrvDocumentPropertySheetsFunction>("DrvDocumentPropertySheets");
  if (!pages) return kFailed;
  DOCUMENTPROPERTYHEADER header{};
  header.cbSize = sizeof header;
  header.hPrinter = handle;
  header.pszPrinterName = device;
  header.pdmIn = mode & DM_MODIFY ? input : nullptr;
  header.pdmOut = mode & DM_COPY ? output : nullptr;
  header.fMode = mode;
  const auto parameter = reinterpret_cast<LPARAM>(&header);
  if (!(mode & DM_PROMPT)) return pages(nullptr, parameter);
  DWORD result;
  if (CommonPropertySheetUIW(window, pages, parameter, &result) <= 0) return kFailed;
  return result == CPSUI_CANCEL ? IDCANCEL : IDOK;
}

BOOL WINAPI PrinterProperties(HWND window, HANDLE handle) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return FALSE;
  DriverForPrograms driver(PrinterDriver::find(findPrinter(printer->name).driver));
  auto* pages = driver.find<DrvDevicePropertySheetsFunction>("DrvDevicePropertySheets");
  if (!pages) return FALSE;
  std::u16string name = toUtf16(printer->name);
  DEVICEPROPERTYHEADER header{sizeof header, isAdministrator() ? WORD{0} : DPS_NOPERMISSION, handle,
                              name.data()};
  DWORD result;
  return CommonPropertySheetUIW(window, pages, reinterpret_cast<LPARAM>(&header), &result) > 0;
}

int WINAPI DeviceCapabilitiesW(LPCWSTR name, LPCWSTR, WORD capability, LPWSTR output,
                               const DEVMODEW* settings) {
  constexpr DWORD kFailed = 0xFFFFFFFF;
  HANDLE handle;
  std::u16string printer = name ? name : u"";
  if (!OpenPrinterW(printer.data(), &handle, nullptr)) return static_cast<int>(kFailed);
  SetLastError(ERROR_PROC_NOT_FOUND);
  DriverForPrograms* driver = find<OpenedPrinter>(handle)->driver();
  DWORD answer = driver ? driver->call<DrvDeviceCapabilitiesFunction>(
                              "DrvDeviceCapabilities", kFailed, handle, printer.data(), capability,
                              static_cast<PVOID>(output), const_cast<DEVMODEW*>(settings))
                        : kFailed;
  ClosePrinter(handle);
  return static_cast<int>(answer);
}

int WINAPI DocumentEvent(HANDLE handle, HDC dc, int event, ULONG inputSize, PVOID input, ULONG outputSize,
                         PVOID output) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return DOCUMENTEVENT_FAILURE;
  DriverForPrograms* driver = printer->driver();
  if (!driver) return DOCUMENTEVENT_UNSUPPORTED;
  return driver->call<DrvDocumentEventFunction>("DrvDocumentEvent", DOCUMENTEVENT_UNSUPPORTED, handle, dc,
                                                event, inputSize, input, outputSize, output);
}
