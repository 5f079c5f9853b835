#include "outside/rlqx/PrinterQueue.h"

#include <winspool.h>

#include <algorithm>

namespace kiv {
namespace {

/// What a call lists that has to be told the size first. There may be more by then.
template <class Record, class Call>
std::vector<BYTE> listRecords(Call call, DWORD& count) {
  std::vector<BYTE> buffer(16 * sizeof(Record));
  DWORD size = 0;
  while (!call(buffer.data(), static_cast<DWORD>(buffer.size()), &size, &count)) {
    if (GetLastError() != ERROR_INSUFFICIENT_BUFFER) return count = 0, buffer;
    buffer.resize(size);
  }
  return buffer;
}

int lastCode(BOOL isDone) {
  return isDone ? ERROR_SUCCESS : static_cast<int>(GetLastError());
}

}  // namespace

std::vector<SpoolerPrinter> listPrinters() {
  DWORD count = 0;
  const auto buffer = listRecords<PRINTER_INFO_2A>(
      [](BYTE* records, DWORD size, DWORD* needed, DWORD* returned) {
        return EnumPrintersA(PRINTER_ENUM_LOCAL, nullptr, 2, records, size, needed, returned);
      },
      count);
  std::vector<SpoolerPrinter> printers;
  auto text = [](const char* value) { return std::string(value ? value : ""); };
  for (auto* record = reinterpret_cast<const PRINTER_INFO_2A*>(buffer.data()); count--; ++record)
    printers.push_back({text(record->pPrinterName), text(record->pPortName), text(record->pDriverName)});
  return printers;
}

PrinterQueue::PrinterQueue(std::string printer) {
  PRINTER_DEFAULTSA use{nullptr, nullptr, PRINTER_ACCESS_USE};
  if (OpenPrinterA(printer.data(), &printer_, &use)) return;
  printer_ = nullptr;
  code_ = lastCode(FALSE);
}

PrinterQueue::~PrinterQueue() {
  if (printer_) ClosePrinter(printer_);
}

int PrinterQueue::print(std::string name, std::string bytes) const {
  if (code_) return code_;
  char raw[] = "RAW";
  DOC_INFO_1A document{name.data(), nullptr, raw};
  if (!StartDocPrinterA(printer_, 1, reinterpret_cast<BYTE*>(&document))) return lastCode(FALSE);
  DWORD written = 0;
  const int code =
      lastCode(StartPagePrinter(printer_) &&
               WritePrinter(printer_, bytes.data(), static_cast<DWORD>(bytes.size()), &written) &&
               EndPagePrinter(printer_));
  if (code == ERROR_SUCCESS) return lastCode(EndDocPrinter(printer_));
  AbortPrinter(printer_);
  return code;
}

int PrinterQueue::list(std::vector<Job>& jobs) const {
  if (code_) return code_;
  DWORD count = 0;
  int code = ERROR_SUCCESS;
  const auto buffer = listRecords<JOB_INFO_1A>(
      [&](BYTE* records, DWORD size, DWORD* needed, DWORD* returned) {
        constexpr DWORD kMost = 1000;
        const BOOL isListed = EnumJobsA(printer_, 0, kMost, 1, records, size, needed, returned);
        code = lastCode(isListed);
        return isListed;
      },
      count);
  for (auto* record = reinterpret_cast<const JOB_INFO_1A*>(buffer.data()); count--; ++record)
    jobs.push_back({record->JobId, record->Status, record->pStatus && *record->pStatus});
  return code;
}

int PrinterQueue::control(bool (*isMeant)(DWORD status), DWORD command) const {
  std::vector<Job> jobs;
  if (int code = list(jobs)) return code;
  const auto job = std::ranges::find_if(jobs, isMeant, &Job::status);
  return job == jobs.end() ? int{ERROR_NOT_FOUND} : lastCode(SetJobA(printer_, job->id, 0, nullptr, command));
}

int PrinterQueue::cancel() const {
  return control([](DWORD status) { return (status & JOB_STATUS_PRINTING) != 0; }, JOB_CONTROL_CANCEL);
}

/// What was printed or cancelled while it was paused still says so.
int PrinterQueue::resume() const {
  constexpr DWORD kIsOver =
      JOB_STATUS_COMPLETE | JOB_STATUS_PRINTED | JOB_STATUS_DELETED | JOB_STATUS_DELETING;
  return control([](DWORD status) { return status & JOB_STATUS_PAUSED && !(status & kIsOver); },
                 JOB_CONTROL_RESUME);
}

PrinterQueue::Progress PrinterQueue::getProgress() const {
  std::vector<Job> jobs;
  list(jobs);
  const auto printing =
      std::ranges::find_if(jobs, [](const Job& job) { return job.status & JOB_STATUS_PRINTING; });
  if (printing == jobs.end()) return Progress::kNone;
  return printing->standsStill ? Progress::kStandsStill : Progress::kMoves;
}

}  // namespace kiv
