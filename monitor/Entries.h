#pragma once
#include <memory>

#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "monitor/Discovery.h"
#include "monitor/Monitor.h"
#include "monitor/OtherPortOf.h"
#include "monitor/PortList.h"
#include "monitor/PortMonitorUi.h"
#include "monitor/PrintMonitor.h"
#include "monitor/SpoolerQueue.h"
#include "monitor/TrueEndOfJob.h"

namespace kiv {

/// What the spooler calls, for one family of Windows. Each function finds the port: one of our own is served here, a
/// document for another monitor's port goes on to that. Nothing is raised.
template <class Family>
class Entries {
  using Character = typename Family::Character;
  using String = Character*;
  using Table = typename Family::Table;
  using Outcome = PrintMonitor::Outcome;
  static constexpr const FamilyTexts& kTexts = Family::kTexts;

public:
  static BOOL enumPorts(DWORD level, LPBYTE ports, DWORD size, LPDWORD needed, LPDWORD returned) {
    return guardEntry([&] {
      if (size == 0 && needed && returned) {
        *returned = 0;
        *needed = Family::kFirstListSize;
        return fail(ERROR_INSUFFICIENT_BUFFER);
      }
      TraceScope trace(category::kPrintMonitor, [&] { return fillIn(kTexts.enumPorts, level, size); });
      if (!needed || !returned) return refuse(trace, ERROR_INVALID_PARAMETER, "FALSE, invalid parameters");
      PortListWriter<Family> list(getListedPorts(Family::kName, kTexts, Family::kIs9x),
                                  monitor().getMonitorName(), monitor().getPortDescription());
      *needed = list.getSize(level);
      if (size < *needed) {
        *returned = 0;
        return refuse(trace, ERROR_INSUFFICIENT_BUFFER, "FALSE, insufficient buffer, sizeNeeded=%", *needed);
      }
      if (level == 1 || level == 2) *returned = list.write(level, ports, size);
      if (trace.isActive()) trace.setResult(fillIn("TRUE, portsReturned=%", *returned));
      SetLastError(ERROR_SUCCESS);
      return TRUE;
    });
  }

  static BOOL openPort(String name, LPHANDLE handle) {
    return guardEntry([&] { return PrintMonitor::openPort(toText(name), handle); });
  }

  static BOOL openPortEx(HANDLE otherMonitor, String portName, String printer, LPHANDLE handle,
                         Table* table) {
    return guardEntry([&] {
      std::string name = toText(portName);
      TraceScope trace(category::kPrintMonitor, [&] { return fillIn(kTexts.openPortEx, name); });
      if (!portName || !printer || !handle || (!table && !Family::kIs9x)) {
        logDetail("openPortEx: invalid parameter, returning FALSE");
        return fail(ERROR_INVALID_PARAMETER);
      }
      *handle = nullptr;
      if (name.starts_with("\\\\")) return refuse(trace, ERROR_UNKNOWN_PORT, "FALSE, UNC name");
      DWORD device = 0;
      int code = Family::kIs9x ? findThroughHost(name, device) : findDevice(name, device);
      BOOL opened = TRUE;
      if (code == ERROR_SUCCESS) {
        recordPort(device, false, name);
        *handle = toPortHandle(device);
      } else {
        logDetail(kTexts.notOurs);
        opened = openOther(otherMonitor, name, table, handle);
      }
      if (trace.isActive())
        trace.setResult(Family::kIs9x ? fillIn("handle=%", *handle)
                                      : fillIn("% handle=%", opened, fromPortHandle(*handle)));
      SetLastError(static_cast<DWORD>(code));
      return opened;
    });
  }

  static BOOL startDocPort(HANDLE handle, String printer, DWORD job, DWORD level, LPBYTE document) {
    return guardEntry([&] {
      Ports::Port port = find(handle);
      if (!port) {
        log(category::kPrintMonitor, Family::kIs9x ? kLogError : kLogDetail, [&] {
          return fillIn("%::startDocPort(handle=%) PortInformation not found", Family::kName, handle);
        });
        return FALSE;
      }
      // A document that is started again no longer waits for the end of its last turn, which would take this one's
      // record with it.
      TrueEndOfJob::getInstance().forget(job);
      // A device may have come to a name that was only the other monitor's.
      if (!port->isOwn && !Family::kIs9x) takeOver(*port);
      std::u16string queue = toWideText(printer);
      port->addJob(std::make_shared<PrintJobInfo>(job, 0, Family::kIs9x ? toText(printer) : "", queue, "", "",
                                                  "", ""));
      BOOL started =
          port->isOwn ? startOwn(*port, queue, job) : startOther(*port, queue, job, level, document);
      DWORD error = GetLastError();
      if (!started) {
        logDetail("%::startDocPort(handle=%) returned rc=%", Family::kName, handle, error);
        Ports::getInstance().removeJob(fromPortHandle(handle), job);
        SetLastError(error);
      }
      return started;
    });
  }

  static BOOL writePort(HANDLE handle, LPBYTE data, DWORD size, LPDWORD written) {
    return guardEntry([&] {
      Ports::Port port = find(handle);
      if (!port) return fail(ERROR_INVALID_HANDLE);
      if (port->isOwn) return PrintMonitor::writePort(*port, data, size, written);
      logDetail("%::writePort -- not our Port Monitor", Family::kName);
      return port->other->write(data, size, written);
    });
  }

  static BOOL endDocPort(HANDLE handle) {
    return guardEntry([&] {
      Ports::Port port = find(handle);
      if (!port) {
        logDetail(kTexts.endUnknown);
        SetLastError(ERROR_SUCCESS);
        return BOOL{!Family::kIs9x};
      }
      DWORD id = port->spoolerJobId;
      PortInformation::Job job = port->findJob(id);
      if (!job) {
        log(category::kPrintMonitor, kLogError, [&] {
          return StringBuilder(Family::kName)
                 << "::endDocPort fails, Don't have jobInfo for spoolerJobId: " << id;
        });
        return FALSE;
      }
      BOOL answer = TRUE;
      Outcome outcome = Outcome::kPrinted;
      if (port->isOwn)
        outcome = PrintMonitor::endDocPort(port, job);
      else
        answer = endOther(*port);
      guard([&] { mark(*job, outcome); });
      if (outcome == Outcome::kWaits)
        TrueEndOfJob::getInstance().noteEnded(id);
      else
        Ports::getInstance().removeJob(port->handle, id);
      if (Family::kIs9x && !answer) return FALSE;
      // A spooler may count how often a printer has a document begin again.
      SetLastError(outcome == Outcome::kHostLost ? RPC_S_CALL_FAILED : ERROR_SUCCESS);
      return TRUE;
    });
  }

  static BOOL closePort(HANDLE handle) {
    return guardEntry([&] {
      Ports::Port port = find(handle);
      if (!port) return FALSE;
      // Its device's record stays; a made-up handle means nothing any more.
      if (port->other) Ports::getInstance().remove(port->handle);
      if (!port->isOwn) {
        logDetail(kTexts.closeOther, port->handle);
        return Family::kIs9x ? port->other->close() : TRUE;
      }
      TraceScope trace(category::kPrintMonitor, [&] { return fillIn("closePort() handle=%", port->handle); });
      trace.setResult("TRUE");
      return TRUE;
    });
  }

  static BOOL addPort(String server, HWND window, String monitorName) {
    return guardEntry([&] {
      DWORD silent;
      if (LocalizedSettings().getLong("Settings\\", "SilentInstall", silent, kProductKey)) {
        logDetail("PrintMonitorNT::addport under spooler.  Silent Install");
        return TRUE;
      }
      return PortMonitorUi::addPort(toWideText(server), window, toWideText(monitorName));
    });
  }
  /// The same dialog, also while an installation is silent.
  static BOOL addPortEx(String server, DWORD, LPBYTE, String monitorName) {
    return guardEntry([&] {
      TraceScope trace(category::kPrintMonitor, "PrintMonitor::addPortEx()");
      return trace.result(PortMonitorUi::addPort(toWideText(server), nullptr, toWideText(monitorName)));
    });
  }
  static BOOL configurePort(String server, HWND window, String port) {
    return guardEntry([&] { return PortMonitorUi::configurePort(toText(server), window, toText(port)); });
  }
  static BOOL deletePort(String server, HWND window, String port) {
    return guardEntry([&] { return PortMonitorUi::deletePort(toText(server), window, toText(port)); });
  }

private:
  template <class Work>
  static BOOL guardEntry(Work work) {
    BOOL answer = FALSE;
    if (int code = guard([&] { answer = work(); })) return fail(static_cast<DWORD>(code));
    return answer;
  }
  static BOOL fail(DWORD error) {
    SetLastError(error);
    return FALSE;
  }
  template <class... Values>
  static BOOL refuse(Trace& trace, DWORD error, const char* text, const Values&... values) {
    if (trace.isActive()) trace.setResult(fillIn(text, values...));
    return fail(error);
  }
  static Ports::Port find(HANDLE handle) { return Ports::getInstance().find(fromPortHandle(handle)); }

  /// Shows that the other monitor has the port; it is opened again for each document, so that other printers on it
  /// can print in between. Windows 9x keeps it open.
  static BOOL openOther(HANDLE otherMonitor, const std::string& name, Table* table, LPHANDLE handle) {
    if (!table) return FALSE;
    auto other = std::make_shared<OtherPortOf<Family>>(otherMonitor, table);
    if (!other->open(name)) return FALSE;
    if (!Family::kIs9x) {
      logDetail("OpenPortEx handle = %", other->getHandle());
      other->close();
    }
    DWORD generated = Ports::getInstance().generateHandle();
    Ports::Port port = Ports::getInstance().record(generated);
    port->name.set(name);
    port->other = other;
    port->isOwn = false;
    *handle = toPortHandle(generated);
    return TRUE;
  }

  static void takeOver(PortInformation& port) {
    DWORD device = 0;
    std::string name = port.name.get();
    if (findDevice(name, device) != ERROR_SUCCESS) return;
    logDetail("It's now our Port");
    recordPort(device, false, name);
    port.deviceHandle = device;
    port.isOwn = true;
  }

  static BOOL startOwn(PortInformation& port, const std::u16string& queue, DWORD job) {
    HANDLE printer;
    if (!openPrinter(queue, &printer)) return FALSE;
    BOOL started = PrintMonitor::startDocPort(port, job, printer);
    DWORD error = GetLastError();
    ClosePrinter(printer);
    SetLastError(error);
    return started;
  }

  /// Windows 9x has the wide name of this function, but not the function.
  static BOOL openPrinter(std::u16string name, LPHANDLE printer) {
    if constexpr (Family::kIs9x)
      return OpenPrinterA(toNarrowString(name).data(), printer, nullptr);
    else
      return OpenPrinterW(name.data(), printer, nullptr);
  }

  static BOOL startOther(PortInformation& port, const std::u16string& queue, DWORD job, DWORD level,
                         LPBYTE document) {
    logDetail(kTexts.startOther);
    port.spoolerJobId = job;
    if (!Family::kIs9x) {
      if (!port.other->open(port.name.get())) return FALSE;
      logDetail("StartDoc temp handle = %", port.other->getHandle());
    }
    BOOL started = port.other->startDoc(queue, job, level, document);
    if (started || Family::kIs9x) return started;
    DWORD error = GetLastError();
    port.other->close();  // others may print on it meanwhile
    SetLastError(error);
    return FALSE;
  }

  static BOOL endOther(PortInformation& port) {
    logDetail(kTexts.endOther, port.handle);
    BOOL ended = port.other->endDoc();
    if (!Family::kIs9x) port.other->close();
    return ended;
  }

  static void mark(PrintJobInfo& job, Outcome outcome) {
    const bool isSent = outcome == Outcome::kPrinted || outcome == Outcome::kWaits;
    if (outcome == Outcome::kUnknown || (isSent && Family::kIs9x)) return;
    DWORD id = job.getSpoolerJobId();
    SpoolerQueue queue(job.getWideName());
    if (!queue) return logDetail(kTexts.noQueue, GetLastError());
    if (!isSent) {
      queue.mark(id, outcome == Outcome::kCancelled ? JOB_CONTROL_CANCEL : JOB_CONTROL_RESTART);
      return;
    }
    if (!queue.mark(id, JOB_CONTROL_SENT_TO_PRINTER)) return logDetail(kTexts.notSent, id, GetLastError());
    job.setSentToPrinter(true);
    if (outcome != Outcome::kPrinted) return;
    bool isMarked = queue.mark(id, JOB_CONTROL_LAST_PAGE_EJECTED);
    logDetail(isMarked ? kTexts.ejected : kTexts.notEjected, id, GetLastError());
  }
};

}  // namespace kiv
