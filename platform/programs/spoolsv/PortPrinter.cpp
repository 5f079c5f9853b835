#include "platform/programs/spoolsv/PortPrinter.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/programs/spoolsv/HandOver.h"
#include "platform/programs/spoolsv/PrintProcess.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

constexpr DWORD kAfterTrouble = 10'000;
constexpr DWORD kAfterNothing = 1'000;  // the monitor took no byte, and no offence either
constexpr DWORD kAfterPause = 50;       // the printer lets its data wait, and the monitor has waited for it

/// The host behind the monitor has gone, and with it what it had taken.
bool meansLost(DWORD code) {
  return code == RPC_S_SERVER_UNAVAILABLE || code == RPC_S_CALL_FAILED;
}

/// Calls a monitor and answers a code, never 0 for a FALSE. One that does not say why fails for the reason that it
/// had before.
template <class Function, class... Arguments>
DWORD codeOf(DWORD before, Function function, Arguments... arguments) {
  SetLastError(ERROR_SUCCESS);
  if (function(arguments...)) return ERROR_SUCCESS;
  DWORD code = GetLastError();
  return code ? code : before ? before : ERROR_GEN_FAILURE;
}

}  // namespace

void PortPrinter::run() {
  auto belongs = [this](const std::string& printer) { return foldCase(findPrinter(printer).port) == port_; };
  for (uint64_t looks = 0;;) {
    if (auto job = jobs_.next(belongs, looks))
      takeTurn(*job);
    else
      closeIfRemoved();
  }
}

void PortPrinter::takeTurn(const JobRecord& job) {
  PrinterSettings printer = findPrinter(job.printer);
  // What another computer may have is not printed here as well, wherever its printer has been put since.
  bool isForShare = SharePort(printer.port) || jobs_.receiptOf(job.number);
  DWORD trouble = isForShare ? HandOver(jobs_, job, printer.port).run() : open(printer);
  if (!trouble && isForShare) return;
  bool isForProcessor = !trouble && needsProcessor(job, printer);
  if (!trouble) trouble = isForProcessor ? process(job) : startDocument(job);
  if (trouble) {
    close();
    jobs_.progress(job.number, 0, trouble);
    jobs_.rest(job.number, kAfterTrouble);
    return jobs_.endTurn(job.number, false);
  }
  if (isForProcessor) return;
  bool isLost = !writeDocument(job);
  endDocument(job, isLost);
}

/// Print data that was written to a file may be a document still.
bool PortPrinter::needsProcessor(const JobRecord& job, const PrinterSettings& printer) {
  constexpr std::string_view kJournal = "QEMF";
  // Also when its print processor has gone since: as it is, it would come out as pages of rubbish.
  if (foldCase(job.datatype) != foldCase("RAW")) return true;
  if (processorOf(printer).empty()) return false;
  char begin[kJournal.size()] = {};
  return pread(jobs_.open(job.number), begin, sizeof begin, 0) == sizeof begin &&
         std::string_view(begin, sizeof begin) == kJournal;
}

DWORD PortPrinter::open(const PrinterSettings& printer) {
  if (!printer) return ERROR_INVALID_PRINTER_NAME;
  closeIfRemoved();
  if (handle_ && openedWith_ == printer.monitor) return ERROR_SUCCESS;
  close();
  std::u16string port = toUtf16(printer.port), name = toUtf16(printer.name);
  DWORD code;
  if (printer.monitor.empty()) {
    monitor_ = monitors_.ownerOf(printer.port);
    if (!monitor_) monitor_ = monitors_.localPort();  // it may know ports that it does not list just now
    auto function = monitor_->table().pfnOpenPort;
    code = function ? codeOf(0, function, monitor_->handle(), port.data(), &handle_) : ERROR_NOT_SUPPORTED;
  } else {
    auto found = monitors_.find(printer.monitor);
    if (!found.monitor) return found.code;
    monitor_ = found.monitor;
    portMonitor_ = monitors_.localPort();
    auto function = monitor_->table().pfnOpenPortEx;
    code = function ? codeOf(0, function, monitor_->handle(), portMonitor_->handle(), port.data(),
                             name.data(), &handle_, portMonitor_->tableForOthers())
                    : ERROR_NOT_SUPPORTED;
  }
  if (code) handle_ = nullptr;
  openedWith_ = printer.monitor;
  return code;
}

DWORD PortPrinter::startDocument(const JobRecord& job) {
  trouble_ = ERROR_SUCCESS;
  hasTaken_ = false;
  std::u16string printer = toUtf16(job.printer), document = toUtf16(job.document), type = u"RAW";
  DOC_INFO_1W information{document.data(), nullptr, type.data()};
  return codeOf(0, monitor_->table().pfnStartDocPort, handle_, printer.data(), job.id(), 1,
                reinterpret_cast<LPBYTE>(&information));
}

bool PortPrinter::writeDocument(const JobRecord& job) {
  Descriptor data = jobs_.open(job.number);
  std::vector<BYTE> piece(65536);
  for (uint64_t at = 0; at < job.size && jobs_.mayGoOn(job.number);) {
    ssize_t size =
        pread(data, piece.data(), std::min<uint64_t>(piece.size(), job.size - at), static_cast<off_t>(at));
    // The disk gives no more of it, nor would it next time: its beginning is not to fill the tray.
    if (size <= 0) {
      jobs_.giveUp(job.number, ERROR_READ_FAULT);
      return true;
    }
    DWORD done = write(job, piece.data(), static_cast<size_t>(size));
    at += done;
    jobs_.progress(job.number, at, trouble_);
    if (meansLost(trouble_)) return false;
    restBehind(job, done == size, done > 0);
  }
  return true;
}

DWORD PortPrinter::write(const JobRecord& job, const void* data, size_t size) {
  DWORD done = 0, wanted = static_cast<DWORD>(size);
  auto* bytes = static_cast<BYTE*>(const_cast<void*>(data));
  // How much of it the printer takes shows only when the call is over, and without paper that lasts.
  if (!hasTaken_) jobs_.noteBegun(job.number, true);
  trouble_ = codeOf(trouble_, monitor_->table().pfnWritePort, handle_, bytes, wanted, &done);
  hasTaken_ = hasTaken_ || done > 0;
  if (!hasTaken_) jobs_.noteBegun(job.number, false);
  return std::min(done, wanted);
}

// With the whole piece taken there is nothing to wait for, whatever the answer was.
void PortPrinter::restBehind(const JobRecord& job, bool hasTakenAll, bool hasTakenAny) {
  if (hasTakenAll || (!trouble_ && hasTakenAny)) return;
  // Before its first byte it has refused the document's start.
  const bool isPause = trouble_ == ERROR_INSUFFICIENT_BUFFER && hasTaken_;
  jobs_.rest(job.number, isPause ? kAfterPause : trouble_ ? kAfterTrouble : kAfterNothing);
  if (!hasTaken_ && hasMoved(job)) jobs_.control(job.printer, job.id(), JOB_CONTROL_RESTART);
}

/// Its printer has another port now: people have put the cable into another socket.
bool PortPrinter::hasMoved(const JobRecord& job) const {
  const PrinterSettings printer = findPrinter(job.printer);
  return printer && foldCase(printer.port) != port_;
}

DWORD PortPrinter::process(const JobRecord& job) {
  DWORD trouble = ERROR_SUCCESS;
  bool hasBegun = false;
  PrintProcess process(jobs_, job);
  DWORD failure = process.run({.start =
                                   [&] {
                                     trouble = startDocument(job);
                                     hasBegun = !trouble;
                                     return trouble;
                                   },
                               .write = [&](std::string_view bytes) { return writeMade(job, bytes); }});
  if (trouble) return trouble;
  if (failure) jobs_.giveUp(job.number, failure);
  if (hasBegun && !failure) jobs_.finishPages(job.number);
  if (hasBegun)
    endDocument(job, meansLost(trouble_));
  else
    jobs_.endTurn(job.number, false);
  return ERROR_SUCCESS;
}

DWORD PortPrinter::writeMade(const JobRecord& job, std::string_view bytes) {
  for (size_t at = 0; at < bytes.size();) {
    if (!jobs_.mayGoOn(job.number)) return ERROR_PRINT_CANCELLED;
    DWORD done = write(job, bytes.data() + at, bytes.size() - at);
    at += done;
    jobs_.showTrouble(job.number, trouble_);
    if (meansLost(trouble_)) return trouble_;
    restBehind(job, at == bytes.size(), done > 0);
  }
  return ERROR_SUCCESS;
}

void PortPrinter::endDocument(const JobRecord& job, bool isLost) {
  isLost ? jobs_.lose(job.number) : jobs_.finishWriting(job.number);
  SetLastError(ERROR_SUCCESS);
  monitor_->table().pfnEndDocPort(handle_);
  // A host that was killed behind the last byte shows only here.
  if (meansLost(GetLastError())) jobs_.lose(job.number);
  if (jobs_.mayBeginAgain(job.number)) jobs_.rest(job.number, kAfterTrouble);
  jobs_.endTurn(job.number, true);
}

void PortPrinter::close() {
  if (HANDLE handle = std::exchange(handle_, nullptr)) monitor_->table().pfnClosePort(handle);
  monitor_.reset();
  portMonitor_.reset();
}

void PortPrinter::closeIfRemoved() {
  auto monitors = monitors_.all();
  if (monitor_ && std::ranges::find(monitors, monitor_, &MonitorList::Entry::monitor) == monitors.end())
    close();
}

}  // namespace platform
