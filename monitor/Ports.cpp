/*
 * Holds the table of ports under one lock. A port with unfinished documents is only marked by
 * remove(), and the removeJob() that takes its last document calls remove() again, which then
 * erases it.
 */
#include "monitor/Ports.h"

namespace kiv {

Ports& Ports::getInstance() {
  static Ports ports;
  return ports;
}

Ports::Port Ports::find(DWORD handle) const {
  CriticalSectionLock lock(lock_);
  auto port = ports_.find(handle);
  return port == ports_.end() ? nullptr : port->second;
}

Ports::Port Ports::record(DWORD handle) {
  CriticalSectionLock lock(lock_);
  // The index makes an empty entry for a new handle. It is filled under the same lock, so no other
  // thread sees it null.
  Port& port = ports_[handle];
  if (!port) port = std::make_shared<PortInformation>(handle);
  port->isRemoved = false;
  return port;
}

void Ports::remove(DWORD handle) {
  // Declared before the lock, so it is destroyed after the lock is released: the port's destructor
  // writes to the log.
  Port gone;
  CriticalSectionLock lock(lock_);
  auto port = ports_.find(handle);
  if (port == ports_.end()) return;
  port->second->isListed = false;
  port->second->isRemoved = true;
  if (port->second->hasJobs()) return;
  gone = std::move(port->second);
  ports_.erase(port);
}

void Ports::removeJob(DWORD handle, DWORD spoolerJobId) {
  Port port = find(handle);
  if (!port) return;
  port->removeJob(spoolerJobId);
  if (port->isRemoved) remove(handle);
}

std::vector<std::pair<DWORD, Ports::Port>> Ports::getAll() const {
  CriticalSectionLock lock(lock_);
  std::vector<std::pair<DWORD, Port>> all;
  for (const auto& [handle, port] : ports_)
    if (!port->isRemoved) all.emplace_back(handle, port);
  return all;
}

DWORD Ports::generateHandle() {
  CriticalSectionLock lock(lock_);
  do {
    // Starts at 0x10000000. After 0xFFFFFFFF the sum wraps to 0, and the maximum brings it back to
    // the start.
    lastGenerated_ = std::max(lastGenerated_ + 1, kFirstGenerated);
  } while (ports_.contains(lastGenerated_));
  return lastGenerated_;
}

void Ports::clear() {
  // Outlives the lock, as in remove().
  std::map<DWORD, Port> gone;
  CriticalSectionLock lock(lock_);
  gone.swap(ports_);
}

}  // namespace kiv
