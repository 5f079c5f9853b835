/*
 * Carries a document from the spooler to a device, with the device calls passed through
 * monitor().throughHost. State travels in PortInformation: startDocPort clears the flags,
 * callStartJob sets them during a write, and endDocPort reads them to choose the outcome. A device
 * out of reach therefore shows up in writePort, where showErrors decides whether the spooler hears
 * of it. When the device reports true ends, TrueEndOfJob takes over the document and closes the
 * device in place of endDocPort.
 */
#include "monitor/PrintMonitor.h"

#include <winspool.h>

#include "framework/devices/DamagedJob.h"
#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "monitor/Discovery.h"
#include "monitor/FamilyTexts.h"
#include "monitor/Monitor.h"
#include "monitor/SpoolerQueue.h"
#include "monitor/TrueEndOfJob.h"

namespace kiv {
namespace {

// Milliseconds since the last attempt to open the device. Up to this age writePort does not repeat
// a failed open, unless mayBeBack says that the printer may have returned.
constexpr DWORD kRestart = 120000;
// Milliseconds. With errors hidden a skipped write answers TRUE, and the spooler comes back at
// once; the pause keeps that loop from spinning.
constexpr DWORD kSkippedPause = 5000;

// The last error is set after the trace has its text, so that setResult cannot overwrite it.
BOOL fail(Trace& trace, DWORD error, const char* text) {
  trace.setResult(text);
  SetLastError(error);
  return FALSE;
}

/// Where a document comes from, as the spooler knows it.
void readJobRecord(HANDLE printer, PrintJobInfo& job) {
  // A first guess. The strings of JOB_INFO_2A lie behind the structure in the same buffer, so long
  // names can need more: if GetJobA asks for 1500 bytes, the buffer grows to 1500 and the call is
  // repeated once.
  std::vector<BYTE> record(1024);
  DWORD needed = 0;
  auto read = [&] {
    return GetJobA(printer, job.getSpoolerJobId(), 2, record.data(), static_cast<DWORD>(record.size()),
                   &needed);
  };
  BOOL isRead = read();
  if (!isRead && GetLastError() == ERROR_INSUFFICIENT_BUFFER) {
    record.resize(needed);
    isRead = read();
  }
  auto info = reinterpret_cast<const JOB_INFO_2A*>(record.data());
  // Copies the text, because the pointers lead into the local buffer. A failed read or a null
  // field gives an empty string, so the job never keeps texts of an earlier read.
  auto text = [&](LPSTR JOB_INFO_2A::*field) {
    return std::string(isRead && info->*field ? info->*field : "");
  };
  job.setText2(text(&JOB_INFO_2A::pMachineName));
  job.setText3(text(&JOB_INFO_2A::pDocument));
  job.setText4(text(&JOB_INFO_2A::pUserName));
}

int closeDevice(DWORD deviceHandle) {
  return monitor().throughHost([&](KivClient& client) { return client.closePrinter(DWORD{deviceHandle}); });
}

/// What the end of a job in the system says of its document.
PrintMonitor::Outcome getOutcome(int code) {
  // kHostLost does not come from here: endDocPort makes it out of kLost when a host has died since
  // the start of the job.
  switch (code) {
    case ERROR_SUCCESS:
      return PrintMonitor::Outcome::kPrinted;
    case ERROR_CANCELLED:
      return PrintMonitor::Outcome::kCancelled;
    case kDamagedJob:
      return PrintMonitor::Outcome::kUnknown;
    default:
      return PrintMonitor::Outcome::kLost;
  }
}

/// For a document that went with its host, where no answer can tell the spooler of that.
void startAgain(const PortInformation& port) {
  // Does nothing when the job is no longer known to the port or its queue cannot be opened.
  if (PortInformation::Job job = port.findJob(port.spoolerJobId))
    if (SpoolerQueue queue(job->getWideName()); queue) queue.mark(port.spoolerJobId, JOB_CONTROL_RESTART);
}

}  // namespace

BOOL PrintMonitor::openPort(const std::string& name, HANDLE* handle) {
  TraceScope trace(category::kPrintMonitor, [&] { return StringBuilder("openPort()  portName=") << name; });
  if (name.empty() || !handle) return fail(trace, ERROR_INVALID_PARAMETER, "FALSE, invalid parameter");
  *handle = nullptr;
  // The literal stands for two backslashes, so a name like \\server\printer is refused before any
  // device is searched.
  if (name.starts_with("\\\\")) return fail(trace, ERROR_UNKNOWN_PORT, "FALSE, UNC name");
  DWORD device = 0;
  if (int code = findDevice(name, device)) {
    logDetail("PrintMonitor::openPort() enumSpecificPrinter() error=%", code);
    trace.setResult("FALSE");
    return FALSE;
  }
  recordPort(device, false);
  // A monitor for other models has just refused the device.
  if (Ports::Port port = Ports::getInstance().find(device); !port || port->isRemoved)
    return fail(trace, ERROR_UNKNOWN_PORT, "FALSE");
  *handle = toPortHandle(device);
  trace.setResult((StringBuilder("TRUE, handle=") << *handle).str());
  // Clears what the calls above may have left, so that a successful open does not show an old
  // error.
  SetLastError(ERROR_SUCCESS);
  return TRUE;
}

// The job must already be entered in the port under spoolerJobId; otherwise the answer is FALSE
// and the port stays as it was.
BOOL PrintMonitor::startDocPort(PortInformation& port, DWORD spoolerJobId, HANDLE printer) {
  TraceScope trace(category::kPrintMonitor,
                   [&] { return StringBuilder("startDocPort() handle=") << port.handle; });
  PortInformation::Job job = port.findJob(spoolerJobId);
  if (!job) {
    log(category::kPrintMonitor, kLogError, [&] {
      return StringBuilder("startDocPort fails, Don't have jobInfo for spoolerJobId: ") << spoolerJobId;
    });
    trace.setResult("FALSE");
    return FALSE;
  }
  // The default is on, and every value but 0 counts as on. It is read anew for each document, so a
  // change takes effect with the next one.
  DWORD showErrors = 1;
  LocalizedSettings().getLongDefault("Settings\\", "ShowErrors", showErrors, 1, kProductKey);
  port.showErrors = showErrors != 0;
  // A port serves one document after another. A leftover isJobStarted would make writePort send
  // data without opening the device.
  port.isJobStarted = port.isPrinterOpened = port.awaitsTrueEnd = false;
  // Zero means that no start has been tried. writePort then tries at once, and endDocPort takes
  // the document for an empty one.
  port.lastStartTick = 0;
  port.spoolerJobId = spoolerJobId;
  readJobRecord(printer, *job);
  trace.setResult("TRUE");
  return TRUE;
}

// Opens the device, starts the job and, if wanted, registers for its true end; answers 0 or the
// code of the step that failed. A failed registration also returns its code, but isJobStarted is
// set by then, so writePort goes on to send the data and the result of that write replaces this
// one.
int PrintMonitor::callStartJob(PortInformation& port) {
  DWORD device = port.deviceHandle;
  PortInformation::Job job = port.findJob(port.spoolerJobId);
  if (!job) {
    log(category::kPrintMonitor, kLogError, [&] {
      return StringBuilder("callStartJob fails, Don't have jobInfo for spoolerJobId: ")
             << port.spoolerJobId.load();
    });
    return ERROR_NOT_FOUND;
  }
  int code = monitor().throughHost([&](KivClient& client) { return client.openPrinter(DWORD{device}); });
  // Set before the code is checked, so that failed attempts count too. The tick count can itself
  // be 0, which here means "never tried"; it is then stored as 1.
  port.lastStartTick = std::max(GetTickCount(), DWORD{1});
  if (code != ERROR_SUCCESS) {
    logDetail("PrintMonitor::callStartJob() call to openPrinter() failed, rc = %", code);
    return code;
  }
  // Stays set when startJobPrinter fails below. writePort then does not take the device for
  // absent, and tries the start again with the next write instead of waiting.
  port.isPrinterOpened = true;

  std::string printer = job->getText1().empty() ? toNarrowString(job->getWideName()) : job->getText1();
  std::string machine = job->getText2(), document = job->getText3(), user = job->getText4();
  code = monitor().throughHost([&](KivClient& client) {
    return client.startJobPrinter(DWORD{device}, static_cast<LONG>(job->getSpoolerJobId()), printer.c_str(),
                                  machine.c_str(), document.c_str(), user.c_str());
  });
  if (code != ERROR_SUCCESS) {
    logDetail("PrintMonitor::callStartJob() call to startJobPrinter() failed, rc =%", code);
    // Undoes the open above, because the next attempt opens the device again.
    closeDevice(device);
    return code;
  }
  port.isJobStarted = true;
  // The count at the start of the job. A different count later means that a host has died in
  // between.
  port.hostsLost = monitor().countLostHosts();
  bool isEnabled = TrueEndOfJob::getInstance().isEnabled(device);
  logDetail(" teojEnabled=%", isEnabled);
  if (!isEnabled) return ERROR_SUCCESS;
  code = TrueEndOfJob::getInstance().registerFor(device);
  port.awaitsTrueEnd = code == ERROR_SUCCESS;
  logDetail("PrintMonitor::StartDocPort Register for Notifications rc=%", code);
  return code;
}

/// With "ShowErrors" off the spooler never hears of a printer that cannot be reached: it writes the same data again and
/// again, and every two minutes the start is tried once more; on USB each time, for after a boot the printer may come
/// later than its document.
BOOL PrintMonitor::writePort(PortInformation& port, LPBYTE data, DWORD size, LPDWORD written) {
  TraceScope trace(category::kPrintMonitor, [&] {
    return StringBuilder("writePort()  handle=") << port.handle << "  dataSize=" << size;
  });
  int code = ERROR_SUCCESS;
  bool isSkipped = false;
  if (!port.isJobStarted) {
    // Unsigned subtraction stays right when the tick count wraps: from 0xFFFFFF00 to 0x00000100 it
    // gives 0x200, which is 512 ms.
    const bool wasAway =
        port.lastStartTick != 0 && !port.isPrinterOpened && GetTickCount() - port.lastStartTick <= kRestart;
    if (wasAway && !port.showErrors) Sleep(kSkippedPause);
    isSkipped = wasAway && !mayBeBack(port.name.get(), port.deviceHandle);
    if (!isSkipped) code = callStartJob(port);
  }
  // Tested again rather than in an else branch, because callStartJob may just have set it: the
  // write that starts the job also sends its own data.
  if (port.isJobStarted) {
    LONG count = 0;
    code = monitor().throughHost([&](KivClient& client) {
      return client.writePrinter(port.deviceHandle, data, static_cast<LONG>(size), &count);
    });
    *written = static_cast<DWORD>(count);
    if (code == ERROR_INVALID_FUNCTION) {
      // The job was cancelled at the device: nobody wants the rest.
      *written = size;
      trace.log([] { return " throwing away data"; });
    }
    if (meansLostHost(code) && !port.showErrors) startAgain(port);
  }
  // A skipped write leaves code at ERROR_SUCCESS, so it has to be ruled out separately.
  bool succeeded = code == ERROR_SUCCESS && !isSkipped;
  if (trace.isActive()) {
    StringBuilder text(succeeded || !port.showErrors ? "TRUE" : "FALSE");
    if (succeeded)
      text << ", errorCode=0  bytesWritten=" << *written;
    else
      text << " " << code << (port.showErrors ? "" : " (showErrors=false)");
    trace.setResult(text.str());
  }
  if (succeeded) return TRUE;
  // With showErrors off a failure answers TRUE with the last error cleared; with it on, FALSE and
  // the code.
  SetLastError(port.showErrors ? static_cast<DWORD>(code) : ERROR_SUCCESS);
  return !port.showErrors;
}

PrintMonitor::Outcome PrintMonitor::endDocPort(const Ports::Port& port, const PortInformation::Job& job) {
  TraceScope trace(category::kPrintMonitor,
                   [&] { return StringBuilder("endDocPort() handle=") << port->handle; });
  if (!port->isJobStarted) {
    log(category::kPrintMonitor, kLogError, "EndJob called after failed StartJob, return immediately");
    // An empty document is done. One whose start was tried in vain was not printed.
    return port->lastStartTick == 0 ? Outcome::kPrinted : Outcome::kUnknown;
  }
  DWORD device = port->deviceHandle;
  TrueEndOfJob& trueEnd = TrueEndOfJob::getInstance();
  // Before the job ends: a printer may report its end within that call.
  if (port->awaitsTrueEnd) trueEnd.queue(port, job);
  int code = monitor().throughHost([&](KivClient& client) { return client.endJobPrinter(DWORD{device}); });
  if (code != ERROR_SUCCESS)
    log(category::kPrintMonitor, kLogError,
        [&] { return StringBuilder("KivClient::endJobPrinter() failed, rc =") << code; });

  Outcome outcome = getOutcome(code);
  // If the count was 2 when the job started and is 3 now, a host has died since, and the loss is
  // not put down to the printer.
  if (outcome == Outcome::kLost && port->hostsLost != monitor().countLostHosts())
    outcome = Outcome::kHostLost;
  // The device stays open here. TrueEndOfJob closes it when it releases the document.
  if (port->awaitsTrueEnd && outcome == Outcome::kPrinted) return Outcome::kWaits;
  // forget gives back both the registration and the open of the device, so closeDevice belongs to
  // the other branch only; doing both would close the device twice. A failed close is logged and
  // does not change the outcome.
  if (port->awaitsTrueEnd) {
    trueEnd.forget(job->getSpoolerJobId());
  } else if (int failure = closeDevice(device)) {
    logDetail("KivClient::closePrinter() failed, rc =%", failure);
  }
  return outcome;
}

}  // namespace kiv
