// prochost DOCUMENT LINE DESK ACCOUNT PRINTER JOB     makes one document ready for its printer
//
// The spooler starts one for each document of a type that the printer does not understand. It loads the printer's print
// processor, and with that the driver: what goes wrong in them ends this process alone, and its memory goes back.
// Whoever has written the document may have meant harm, so all is done with his own rights. PrintLine.h tells of the
// open files.

#include <grp.h>
#include <pwd.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <vector>

#include "platform/base/LastError.h"
#include "platform/include/winsplp.h"
#include "platform/spooler/PrintKey.h"
#include "platform/spooler/PrintLine.h"
#include "platform/spooler/Spooler.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

struct PrintProcessor {
  explicit PrintProcessor(const std::string& path) : library(LoadLibraryA(path.c_str())) {}
  template <class Function>
  Function* find(const char* name) const {
    return reinterpret_cast<Function*>(GetProcAddress(library, name));
  }
  const HMODULE library;
};

/// One that does not list its types is taken at its word when it opens the document.
bool knows(const PrintProcessor& processor, std::u16string name, const std::string& datatype) {
  auto* enumerate = processor.find<EnumPrintProcessorDatatypesFunction>("EnumPrintProcessorDatatypes");
  DWORD needed = 0, count = 0;
  if (!enumerate || enumerate(nullptr, name.data(), 1, nullptr, 0, &needed, &count)) return !enumerate;
  std::vector<BYTE> buffer(needed);
  if (!enumerate(nullptr, name.data(), 1, buffer.data(), needed, &needed, &count)) return false;
  auto* types = reinterpret_cast<const DATATYPES_INFO_1W*>(buffer.data());
  for (DWORD i = 0; i < count; ++i)
    if (foldCase(fromUtf16(types[i].pName)) == foldCase(datatype)) return true;
  return false;
}

/// What stands behind a FALSE, and is never 0.
DWORD reason() {
  return GetLastError() ? GetLastError() : ERROR_GEN_FAILURE;
}

DWORD print(const PrinterSettings& printer, const JobRecord& job) {
  PrintProcessor processor(processorOf(printer));
  if (!processor.library) return reason();
  auto* open = processor.find<OpenPrintProcessorFunction>("OpenPrintProcessor");
  auto* play = processor.find<PrintDocumentOnPrintProcessorFunction>("PrintDocumentOnPrintProcessor");
  auto* close = processor.find<ClosePrintProcessorFunction>("ClosePrintProcessor");
  if (!open || !play || !close) return ERROR_PROC_NOT_FOUND;
  if (!knows(processor, toUtf16(printer.processor), job.datatype)) return ERROR_INVALID_DATATYPE;

  std::u16string port = toUtf16(printer.name + ",Port"), name = toUtf16(printer.name),
                 document = toUtf16(job.document), type = toUtf16(job.datatype),
                 source = toUtf16(printer.name + ",Job " + std::to_string(job.id()));
  PRINTPROCESSOROPENDATA data{};
  data.pDatatype = type.data();
  data.pDocumentName = document.data();
  data.JobId = job.id();
  data.pPrinterName = name.data();
  SetLastError(ERROR_SUCCESS);
  HANDLE handle = open(port.data(), &data);
  if (!handle) return reason();
  DWORD code = play(handle, source.data()) ? ERROR_SUCCESS : reason();
  close(handle);
  return code;
}

/// For good. Only root can, and the spooler of an ordinary user has no more rights than he.
bool becomeOwner(uid_t account) {
  if (geteuid() != 0 || account == 0) return true;
  const passwd* owner = getpwuid(account);
  const gid_t group = owner ? owner->pw_gid : kNobody;
  return (owner ? initgroups(owner->pw_name, group) : setgroups(0, nullptr)) == 0 && setgid(group) == 0 &&
         setuid(account) == 0;
}

}  // namespace

int main(int count, char** words) {
  if (count != 7)
    return puts("prochost: the spooler starts it for a document that needs a print processor."), 0;
  auto file = [&](int word) { return Descriptor(atoi(words[word])); };
  const auto job = static_cast<DWORD>(atoi(words[6]));
  openPrintLine({job, file(1), Conversation(file(2)), Conversation(file(3))});
  if (!becomeOwner(static_cast<uid_t>(strtoul(words[4], nullptr, 10)))) {
    closePrintLine(ERROR_ACCESS_DENIED);
    return EXIT_FAILURE;
  }
  PrinterSettings printer = findPrinter(words[5]);
  SpoolerCall call(SpoolerRequest::kJobs, std::string_view(printer.name), job);
  DWORD code = call.code();
  if (!code)
    code =
        call.answer().isAtEnd() ? ERROR_INVALID_PARAMETER : print(printer, call.answer().read<JobRecord>());
  closePrintLine(code);
  return code ? EXIT_FAILURE : EXIT_SUCCESS;
}
