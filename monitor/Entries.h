#pragma once
#include <memory>

#include "framework/LocalizedSettings.h"
#include "framework/Logger.h"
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

public:
  static BOOL enumPorts(DWORD level, LPBYTE ports, DWORD size, LPDWORD needed, LPDWORD returned) {
    return guardEntry([&] {
      if (!needed || !returned) return fail(ERROR_INVALID_PARAMETER);
      *returned = 0;
      if (size == 0) {
        *needed = Family::kFirstListSize;
        return fail(ERROR_INSUFFICIENT_BUFFER);
      }
      TraceScope trace(category::kPrintMonitor, [&] {
        return StringBuilder(Family::kName)
               << "::enumPorts(level=" << level << " portListSize=" << size << ")";
      });
      PortListWriter<Family> list(getListedPorts(Family::kName, Family::kIs9x), monitor().getMonitorName(),
                                  monitor().getPortDescription());
      *needed = list.getSize(level);
      if (size < *needed) return fail(ERROR_INSUFFICIENT_BUFFER);
      if (level == 1 || level == 2) *returned = list.write(level, ports, size);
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
      TraceScope trace(category::kPrintMonitor,
                       [&] { return StringBuilder(Family::kName) << "::openPortEx  portName= " << name; });
      if (!portName || !printer || !handle || (!table && !Family::kIs9x)) {
        logDetail([] { return "openPortEx: invalid parameter, returning FALSE"; });
        return fail(ERROR_INVALID_PARAMETER);
      }
      *handle = nullptr;
      if (name.starts_with("\\\\")) return fail(ERROR_UNKNOWN_PORT);
      DWORD device = 0;
      int code = findDevice(name, device);
      if (code == ERROR_SUCCESS) {
        recordPort(device, false, name);
        *handle = toPortHandle(device);
        SetLastError(ERROR_SUCCESS);
        return TRUE;
      }
      logDetail([] { return "Not our Port Monitor"; });
      BOOL opened = openOther(otherMonitor, name, table, handle);
      SetLastError(static_cast<DWORD>(code));
      return opened;
    });
  }

  static BOOL startDocPort(HANDLE handle, String printer, DWORD job, DWORD level, LPBYTE document) {
    return guardEntry([&] {
      auto describe = [&] {
        return StringBuilder(Family::kName) << "::startDocPort(handle=" << handle << ")";
      };
      Ports::Port port = find(handle);
      if (!port) {
        log(category::kPrintMonitor, Family::kIs9x ? kLogError : kLogDetail,
            [&] { return describe() << " PortInformation not found"; });
        return FALSE;
      }
      // A device may have come to a name that was only the other monitor's.
      if (!port->isOwn && !Family::kIs9x) takeOver(*port);
      std::u16string queue = toWideText(printer);
      port->addJob(std::make_shared<PrintJobInfo>(job, 0, Family::kIs9x ? toText(printer) : "", queue, "", "",
                                                  "", ""));
      BOOL started =
          port->isOwn ? startOwn(*port, queue, job) : startOther(*port, queue, job, level, document);
      DWORD error = GetLastError();
      if (!started) {
        logDetail([&] { return describe() << " returned rc=" << error; });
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
      logOther("writePort");
      return port->other->write(data, size, written);
    });
  }

  static BOOL endDocPort(HANDLE handle) {
    return guardEntry([&] {
      Ports::Port port = find(handle);
      if (!port) {
        logDetail([] {
          return StringBuilder(Family::kName) << "::endDocPort() cannot find information on printer";
        });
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
      auto outcome =
          port->isOwn ? PrintMonitor::endDocPort(fromPortHandle(handle), port, job) : endOther(*port);
      if (!Family::kIs9x && outcome != PrintMonitor::Outcome::kNothing) mark(*job, outcome);
      if (outcome == PrintMonitor::Outcome::kWaits)
        TrueEndOfJob::getInstance().noteEnded(id);
      else
        Ports::getInstance().removeJob(fromPortHandle(handle), id);
      SetLastError(ERROR_SUCCESS);
      return TRUE;
    });
  }

  static BOOL closePort(HANDLE handle) {
    return guardEntry([&] {
      TraceScope trace(category::kPrintMonitor,
                       [&] { return StringBuilder("closePort() handle=") << handle; });
      Ports::Port port = find(handle);
      if (!port) return FALSE;
      // Its device's record stays; a made-up handle means nothing any more.
      if (port->other) {
        logOther("closePort");
        Ports::getInstance().remove(fromPortHandle(handle));
        if (Family::kIs9x && !port->isOwn) return port->other->close();
      }
      return TRUE;
    });
  }

  static BOOL addPort(String server, HWND window, String monitorName) {
    return guardEntry([&] {
      DWORD silent;
      if (LocalizedSettings().getLong("Settings\\", "SilentInstall", silent, kProductKey)) {
        logDetail([] { return "PrintMonitorNT::addport under spooler.  Silent Install"; });
        return TRUE;
      }
      return PortMonitorUi::addPort(toWideText(server), window, toWideText(monitorName));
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
  static void logDetail(std::invocable auto text) { log(category::kPrintMonitor, kLogDetail, text); }
  static void logOther(const char* operation) {
    logDetail(
        [=] { return StringBuilder(Family::kName) << "::" << operation << " -- not our Port Monitor"; });
  }
  static Ports::Port find(HANDLE handle) { return Ports::getInstance().find(fromPortHandle(handle)); }

  /// Shows that the other monitor has the port; it is opened again for each document, so that other printers on it
  /// can print in between. Windows 9x keeps it open.
  static BOOL openOther(HANDLE otherMonitor, const std::string& name, Table* table, LPHANDLE handle) {
    if (!table) return FALSE;
    auto other = std::make_shared<OtherPortOf<Family>>(otherMonitor, table);
    if (!other->open(name)) return FALSE;
    if (!Family::kIs9x) other->close();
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
    logDetail([] { return "It's now our Port"; });
    recordPort(device, false, name);
    port.deviceHandle = device;
    port.isOwn = true;
  }

  static BOOL startOwn(PortInformation& port, const std::u16string& queue, DWORD job) {
    std::u16string name = queue;
    HANDLE printer;
    if (!OpenPrinterW(name.data(), &printer, nullptr)) return FALSE;
    BOOL started = PrintMonitor::startDocPort(port, job, printer);
    DWORD error = GetLastError();
    ClosePrinter(printer);
    SetLastError(error);
    return started;
  }

  static BOOL startOther(PortInformation& port, const std::u16string& queue, DWORD job, DWORD level,
                         LPBYTE document) {
    logOther("startDocPort");
    port.spoolerJobId = job;
    if (!Family::kIs9x && !port.other->open(port.name.get())) return FALSE;
    BOOL started = port.other->startDoc(queue, job, level, document);
    if (started || Family::kIs9x) return started;
    DWORD error = GetLastError();
    port.other->close();  // others may print on it meanwhile
    SetLastError(error);
    return FALSE;
  }

  static PrintMonitor::Outcome endOther(PortInformation& port) {
    logOther("endDocPort");
    port.other->endDoc();
    if (!Family::kIs9x) port.other->close();
    return PrintMonitor::Outcome::kPrinted;
  }

  static void mark(PrintJobInfo& job, PrintMonitor::Outcome outcome) {
    std::string who = Family::kName + std::string("::endDocPort()");
    SpoolerQueue queue(job.getWideName());
    if (!queue) {
      logDetail([&] { return StringBuilder(who) << " ::OpenPrinter() error=" << GetLastError(); });
      return;
    }
    if (!queue.mark(job.getSpoolerJobId(), JOB_CONTROL_SENT_TO_PRINTER, who.c_str())) return;
    job.setSentToPrinter(true);
    if (outcome == PrintMonitor::Outcome::kPrinted)
      queue.mark(job.getSpoolerJobId(), JOB_CONTROL_LAST_PAGE_EJECTED, who.c_str());
  }
};

}  // namespace kiv
