#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>

#include "platform/base/LastError.h"
#include "platform/base/Root.h"
#include "platform/include/winspool.h"
#include "platform/spooler/OpenPrinter.h"
#include "platform/spooler/PrintKey.h"
#include "platform/spooler/PrintLine.h"
#include "platform/spooler/Records.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

bool isOwnName(std::string_view server) {
  char own[MAX_COMPUTERNAME_LENGTH + 1];
  DWORD size = sizeof own;
  server.remove_prefix(std::min(server.find_first_not_of('\\'), server.size()));
  return server.empty() ||
         (GetComputerNameA(own, &size) && foldCase(server) == foldCase(std::string_view(own)));
}

// "\\SERVER\,XcvMonitor NAME"; the server's part may be missing.
BOOL openXcv(const std::string& name, size_t comma, DWORD access, LPHANDLE result) {
  size_t server = comma > 0 && name[comma - 1] == '\\' ? comma - 1 : comma;
  if (!isOwnName(std::string_view(name).substr(0, server))) return fail(RPC_S_SERVER_UNAVAILABLE);
  auto printer = std::make_shared<OpenedPrinter>();
  printer->xcv.emplace(SpoolerRequest::kXcv, std::string_view(name).substr(comma + 1), access);
  if (DWORD code = printer->xcv->code()) return fail(code);
  *result = publish(std::move(printer));
  return *result != nullptr;
}

/// The name of a printer that was deleted while a document was on its way there. Until that is through, its monitor has
/// to say how far it is, and people may cancel it.
std::string findDeleted(const std::string& printer) {
  SpoolerCall jobs(SpoolerRequest::kJobs, std::string_view(printer), 0u);
  if (jobs.code()) return {};
  for (MessageReader answer = jobs.answer(); !answer.isAtEnd();)
    if (auto job = answer.read<JobRecord>(); job.state == JobState::kPrinting || job.state == JobState::kSent)
      return job.printer;
  return {};
}

/// The one that this process makes ready for the printer.
void openOwnDocument(OpenedPrinter& printer) {
  const int file = ownPrintLine().document;
  struct stat found {};
  fstat(file, &found);
  printer.size = static_cast<uint64_t>(found.st_size);
  printer.read = [file](uint64_t place, DWORD size, std::string& bytes) -> DWORD {
    bytes.resize(size);
    const ssize_t count = pread(file, bytes.data(), size, static_cast<off_t>(place));
    bytes.resize(static_cast<size_t>(std::max<ssize_t>(count, 0)));
    return count < 0 ? codeOfErrno(errno) : ERROR_SUCCESS;
  };
}

DWORD openDocument(OpenedPrinter& printer, DWORD job) {
  auto call = std::make_shared<SpoolerCall>(SpoolerRequest::kRead, std::string_view(printer.name), job);
  printer.size = call->answer().longNumber();
  printer.read = [call](uint64_t place, DWORD size, std::string& bytes) {
    bytes.clear();
    if (!call->say(Message(place, size))) bytes = call->answer().text();
    return call->code();
  };
  return call->code();
}

/// "Port" or "Job 7", behind the printer's name; answers a code.
DWORD openPart(OpenedPrinter& printer, const std::string& part) {
  constexpr std::string_view kJob = "Job ";
  if (foldCase(part) == foldCase("Port")) {
    printer.isPort = ownPrintLine().job != 0;
    return printer.isPort ? ERROR_SUCCESS : ERROR_ACCESS_DENIED;
  }
  if (!foldCase(part).starts_with(foldCase(kJob))) return ERROR_INVALID_PRINTER_NAME;
  auto job = static_cast<DWORD>(std::strtoul(part.c_str() + kJob.size(), nullptr, 10));
  if (job == 0 || job != ownPrintLine().job) return openDocument(printer, job);
  openOwnDocument(printer);
  return ERROR_SUCCESS;
}

BOOL open(const std::string& name, const std::string& datatype, DWORD access, LPHANDLE result) {
  if (!result) return fail(ERROR_INVALID_PARAMETER);
  *result = nullptr;
  size_t comma = name.find(",Xcv");
  if (comma != name.npos) return openXcv(name, comma, access, result);
  if ((access & PRINTER_ACCESS_ADMINISTER) && !isAdministrator()) return fail(ERROR_ACCESS_DENIED);
  auto printer = std::make_shared<OpenedPrinter>();
  printer->datatype = datatype;
  comma = std::min(name.find(','), name.size());
  // No name is the computer itself.
  if (!name.empty()) {
    const std::string wanted = name.substr(0, comma);
    printer->name = findPrinter(wanted).name;
    if (printer->name.empty() && !wanted.empty()) printer->name = findDeleted(wanted);
    if (printer->name.empty()) return fail(ERROR_INVALID_PRINTER_NAME);
  }
  if (comma < name.size())
    if (DWORD code = openPart(*printer, name.substr(comma + 1))) return fail(code);
  *result = publish(std::move(printer));
  return *result != nullptr;
}

}  // namespace

DriverForPrograms* OpenedPrinter::driver() {
  std::lock_guard lock(loading_);
  if (!driver_) driver_.emplace(PrinterDriver::find(findPrinter(name).driver));
  return *driver_ ? &*driver_ : nullptr;
}

BOOL WINAPI OpenPrinterA(LPSTR name, LPHANDLE printer, PRINTER_DEFAULTSA* defaults) {
  std::string datatype = defaults && defaults->pDatatype ? defaults->pDatatype : "";
  return open(name ? name : "", datatype, defaults ? defaults->DesiredAccess : 0, printer);
}

BOOL WINAPI OpenPrinterW(LPWSTR name, LPHANDLE printer, PRINTER_DEFAULTSW* defaults) {
  std::string datatype = defaults && defaults->pDatatype ? fromUtf16(defaults->pDatatype) : "";
  return open(name ? fromUtf16(name) : "", datatype, defaults ? defaults->DesiredAccess : 0, printer);
}

BOOL WINAPI ClosePrinter(HANDLE printer) {
  return find<OpenedPrinter>(printer) ? CloseHandle(printer) : FALSE;
}

BOOL WINAPI EnumPrintersA(DWORD flags, LPSTR, DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed,
                          LPDWORD returned) {
  if (!needed || !returned) return fail(ERROR_INVALID_PARAMETER);
  *needed = *returned = 0;
  if (flags != PRINTER_ENUM_LOCAL) return fail(ERROR_INVALID_FLAGS);
  if (level != 2) return fail(ERROR_INVALID_LEVEL);
  Records<PRINTER_INFO_2A> records;
  for (auto& printer : allPrinters()) {
    records.add();
    records.text(&PRINTER_INFO_2A::pPrinterName, printer.name);
    records.text(&PRINTER_INFO_2A::pShareName, printer.share);
    records.text(&PRINTER_INFO_2A::pPortName, printer.port);
    records.text(&PRINTER_INFO_2A::pDriverName, printer.driver);
    records.text(&PRINTER_INFO_2A::pPrintProcessor, printer.processor);
    records.text(&PRINTER_INFO_2A::pDatatype, printer.datatype);
  }
  return records.deliver(buffer, size, needed, returned);
}
