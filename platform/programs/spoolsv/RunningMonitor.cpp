/*
 * Brings print monitors of two interfaces into one form, a MONITOR2 table with a handle. A library
 * comes in through load and a built-in monitor through the public constructor. Old tables are
 * translated by adapt into adapted_, and table_ then points into the object itself, which is one
 * reason why it must not be copied. ports shows how the table is used: the handle goes first, and
 * a function that may be missing is checked before the call.
 */
#include "platform/programs/spoolsv/RunningMonitor.h"

#include "platform/base/LastError.h"
#include "platform/spooler/PrintKey.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

/// A function of the old table as the new one has it: the monitor's handle, which comes first there, is the old table.
template <auto Member>
struct Adapt;
// Matching the member's type yields its argument list, so one template serves functions of
// different signatures. Each member gets a static function of its own, which finds the old table
// through the handle and needs no other state.
template <class Result, class... Arguments, Result (*MONITOR::*Member)(Arguments...)>
struct Adapt<Member> {
  static Result call(HANDLE monitor, Arguments... arguments) {
    return (static_cast<MONITOR*>(monitor)->*Member)(arguments...);
  }
  // A missing function stays null, so callers can still see that the monitor does not have it.
  static auto of(const MONITOR& table) { return table.*Member ? &call : nullptr; }
};

// Adapt cannot make this one, since the other monitor changes its type and place as well. Its
// handle is taken for an old table too.
BOOL openPortEx(HANDLE monitor, HANDLE portMonitor, LPWSTR port, LPWSTR printer, LPHANDLE handle, MONITOR2*) {
  return static_cast<MONITOR*>(monitor)->pfnOpenPortEx(port, printer, handle,
                                                       static_cast<MONITOR*>(portMonitor));
}

MONITOR2 adapt(const MONITOR& old) {
  MONITOR2 table{};
  table.cbSize = sizeof table;
  table.pfnEnumPorts = Adapt<&MONITOR::pfnEnumPorts>::of(old);
  table.pfnOpenPort = Adapt<&MONITOR::pfnOpenPort>::of(old);
  table.pfnOpenPortEx = old.pfnOpenPortEx ? openPortEx : nullptr;
  // From here on, functions that work on an open port are copied as they are: they take the port's
  // own handle and not the monitor's.
  table.pfnStartDocPort = old.pfnStartDocPort;
  table.pfnWritePort = old.pfnWritePort;
  table.pfnReadPort = old.pfnReadPort;
  table.pfnEndDocPort = old.pfnEndDocPort;
  table.pfnClosePort = old.pfnClosePort;
  table.pfnAddPort = Adapt<&MONITOR::pfnAddPort>::of(old);
  table.pfnAddPortEx = Adapt<&MONITOR::pfnAddPortEx>::of(old);
  table.pfnConfigurePort = Adapt<&MONITOR::pfnConfigurePort>::of(old);
  table.pfnDeletePort = Adapt<&MONITOR::pfnDeletePort>::of(old);
  table.pfnGetPrinterDataFromPort = old.pfnGetPrinterDataFromPort;
  table.pfnSetPortTimeOuts = old.pfnSetPortTimeOuts;
  return table;
}

bool isNt4() {
  OSVERSIONINFOA version{};
  version.dwOSVersionInfoSize = sizeof version;
  return GetVersionExA(&version) && version.dwPlatformId == VER_PLATFORM_WIN32_NT &&
         version.dwMajorVersion == 4;
}

// A table may end before its last member, so passing this check does not mean that
// pfnSendRecvBidiDataFromPort can be read.
bool isWhole(const MONITOR2* table) {
  constexpr size_t kWithoutLast = offsetof(MONITOR2, pfnSendRecvBidiDataFromPort);
  return table && table->cbSize >= kWithoutLast && table->pfnStartDocPort && table->pfnWritePort &&
         table->pfnEndDocPort && table->pfnClosePort;
}

}  // namespace

// The handle is the address of builtIn, and adapted calls read their functions through it, so
// builtIn has to outlive this object.
RunningMonitor::RunningMonitor(MONITOR& builtIn, const MONITOR2& commands)
    : adapted_(adapt(builtIn)), table_(&adapted_), handle_(&builtIn) {
  adapted_.pfnXcvOpenPort = commands.pfnXcvOpenPort;
  adapted_.pfnXcvDataPort = commands.pfnXcvDataPort;
  adapted_.pfnXcvClosePort = commands.pfnXcvClosePort;
}

std::shared_ptr<RunningMonitor> RunningMonitor::load(const std::string& name, const std::string& library) {
  using Result = std::shared_ptr<RunningMonitor>;
  HMODULE module = LoadLibraryA(library.c_str());
  if (!module) return nullptr;
  Result monitor(new RunningMonitor);
  std::string key = printPath("Monitors\\" + name);
  auto start =
      reinterpret_cast<InitializePrintMonitor2Function>(GetProcAddress(module, "InitializePrintMonitor2"));
  auto startOld =
      reinterpret_cast<InitializePrintMonitorFunction>(GetProcAddress(module, "InitializePrintMonitor"));
  if (!start && !startOld) return fail<Result>(ERROR_PROC_NOT_FOUND);
  // A library with both entry points is started the new way, except on NT 4. One with a single
  // entry point is started by that.
  if (start && !(startOld && isNt4())) {
    RegOpenKeyExA(HKEY_LOCAL_MACHINE, key.c_str(), 0, KEY_READ, &monitor->key_);
    MONITORINIT init{sizeof init, nullptr, monitor->key_, nullptr, TRUE, nullptr};
    monitor->table_ = start(&init, &monitor->handle_);
  } else if (MONITOREX* old = startOld(toUtf16(key).data());
             old && old->dwMonitorSize >= sizeof old->Monitor) {
    monitor->adapted_ = adapt(old->Monitor);
    monitor->table_ = &monitor->adapted_;
    monitor->handle_ = &old->Monitor;
  }
  if (isWhole(monitor->table_)) return monitor;
  // Without a table the destructor calls no pfnShutdown, but it still closes the key.
  monitor->table_ = nullptr;
  return fail<Result>(ERROR_DLL_INIT_FAILED);
}

RunningMonitor::~RunningMonitor() {
  // The monitor was given this key at its start, so the key is closed only after the shutdown.
  if (table_ && table_->pfnShutdown) table_->pfnShutdown(handle_);
  if (key_) RegCloseKey(key_);
}

std::vector<PortRecord> RunningMonitor::ports() const {
  std::vector<PortRecord> ports;
  if (!table_->pfnEnumPorts) return ports;
  // The list may grow between two calls, and a monitor need not tell the true size before it gives the list.
  std::vector<PORT_INFO_2W> room;
  DWORD needed = 0, count = 0;
  for (int tries = 0; tries < 10; ++tries) {
    auto size = static_cast<DWORD>(room.size() * sizeof(PORT_INFO_2W));
    if (table_->pfnEnumPorts(handle_, nullptr, 2, reinterpret_cast<LPBYTE>(room.data()), size, &needed,
                             &count)) {
      auto text = [](const WCHAR* wide) { return wide ? fromUtf16(wide) : std::string(); };
      for (DWORD i = 0; i < std::min<size_t>(count, room.size()); ++i)
        ports.push_back({text(room[i].pPortName), text(room[i].pMonitorName), text(room[i].pDescription),
                         room[i].fPortType});
      break;
    }
    if (GetLastError() != ERROR_INSUFFICIENT_BUFFER) break;
    // One more than the division gives makes up for its rounding down, and leaves room even when
    // the monitor says 0.
    room.resize(needed / sizeof(PORT_INFO_2W) + 1);
  }
  return ports;
}

}  // namespace platform
