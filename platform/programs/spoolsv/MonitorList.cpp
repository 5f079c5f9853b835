/*
 * Keeps the usable print monitors in one list, the built-in one at its head, and starts, adds and
 * removes the others. An entry goes in with code 21 and no monitor; start() loads the library
 * without the lock and then fills the entry in, if it is still there. ports() and ownerOf() work
 * on a copy of the list, whose shared pointers keep a monitor alive while it is called, even when
 * remove() takes it out meanwhile.
 */
#include "platform/programs/spoolsv/MonitorList.h"

#include <algorithm>
#include <thread>

#include "platform/base/LastError.h"
#include "platform/programs/spoolsv/LocalPort.h"
#include "platform/spooler/PrintKey.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

std::string keyOf(const std::string& monitor) {
  return printPath("Monitors\\" + monitor);
}

// Folds the wanted name once and keeps it in the test itself, which so does not depend on `name`
// living on. Names that differ only in case are one monitor.
auto named(const std::string& name) {
  return
      [folded = foldCase(name)](const MonitorList::Entry& entry) { return foldCase(entry.name) == folded; };
}

}  // namespace

MonitorList::MonitorList(std::function<void()> changed)
    : changed_(std::move(changed)),
      localPort_(std::make_shared<RunningMonitor>(localPortMonitor(), localPortCommands())),
      entries_{{{kLocalPort, "", ERROR_SUCCESS}, localPort_}} {}

void MonitorList::loadAll() {
  for (auto& name : MachineKey(printPath("Monitors")).keys()) {
    std::string library = MachineKey(keyOf(name)).text("Driver");
    if (library.empty()) continue;
    {
      std::lock_guard lock(mutex_);
      // This also passes over a registry key called "Local Port", which is listed from the start.
      if (std::ranges::any_of(entries_, named(name))) continue;
      entries_.push_back({{name, library, ERROR_NOT_READY}, nullptr});
    }
    // The thread needs copies of both strings, since the loop goes on. It is detached and uses
    // this list, which therefore has to outlive it.
    std::thread([=, this] { start(name, library); }).detach();
  }
}

DWORD MonitorList::start(const std::string& name, const std::string& library) {
  auto monitor = RunningMonitor::load(name, library);
  DWORD code = monitor ? ERROR_SUCCESS : GetLastError();
  {
    std::lock_guard lock(mutex_);
    auto entry = std::ranges::find_if(entries_, named(name));
    if (entry != entries_.end()) {  // it may have been removed meanwhile
      entry->code = code;
      entry->monitor = monitor;
    }
  }
  changed_();
  return code;
}

DWORD MonitorList::add(const std::string& name, const std::string& library) {
  {
    std::lock_guard lock(mutex_);
    auto entry = std::ranges::find_if(entries_, named(name));
    // Code 21 without a monitor means that start() is still at work on the entry, so it counts as
    // installed.
    if (entry != entries_.end() && (entry->monitor || entry->code == ERROR_NOT_READY))
      return ERROR_PRINT_MONITOR_ALREADY_INSTALLED;
    // One that could not be loaded before makes way for a better library.
    if (entry != entries_.end()) entries_.erase(entry);
    entries_.push_back({{name, library, ERROR_NOT_READY}, nullptr});
  }
  DWORD code = start(name, library);
  // The library is recorded only after it has loaded. When either step fails, the entry leaves the
  // list again.
  if (code == ERROR_SUCCESS) code = MachineKey::create(keyOf(name)).set("Driver", library).code();
  if (code == ERROR_SUCCESS) return code;
  std::lock_guard lock(mutex_);
  std::erase_if(entries_, named(name));
  return code;
}

DWORD MonitorList::remove(const std::string& name) {
  Monitor last;  // shut down here, without the lock, when nobody else uses it
  {
    std::lock_guard lock(mutex_);
    auto entry = std::ranges::find_if(entries_, named(name));
    if (entry == entries_.end() || entry->name == kLocalPort) return ERROR_UNKNOWN_PRINT_MONITOR;
    last = std::move(entry->monitor);
    entries_.erase(entry);
  }
  changed_();
  return deleteMachineKey(keyOf(name));
}

std::vector<MonitorList::Entry> MonitorList::all() {
  std::lock_guard lock(mutex_);
  return entries_;
}

MonitorList::Entry MonitorList::find(const std::string& name) {
  std::lock_guard lock(mutex_);
  auto entry = std::ranges::find_if(entries_, named(name));
  return entry == entries_.end() ? Entry{{name, "", ERROR_UNKNOWN_PRINT_MONITOR}, nullptr} : *entry;
}

std::vector<PortRecord> MonitorList::ports() {
  std::vector<PortRecord> ports;
  for (auto& entry : all()) {
    if (!entry.monitor) continue;
    for (auto& port : entry.monitor->ports()) {
      if (port.monitor.empty()) port.monitor = entry.name;
      ports.push_back(std::move(port));
    }
  }
  return ports;
}

MonitorList::Monitor MonitorList::ownerOf(const std::string& name) {
  // The first that lists the port wins, so "Local Port" goes before the others.
  for (auto& entry : all())
    if (entry.monitor && std::ranges::any_of(entry.monitor->ports(), [&](auto& port) {
          return foldCase(port.name) == foldCase(name);
        }))
      return entry.monitor;
  return nullptr;
}

}  // namespace platform
