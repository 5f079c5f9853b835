#pragma once
#include <atomic>
#include <map>
#include <memory>

#include "framework/base/Guarded.h"
#include "monitor/OtherPort.h"
#include "protocols/bytes/PrintJobInfo.h"

namespace kiv {

/// A port that the spooler knows, or a device that might become one, with the documents that are not finished.
///
/// Two kinds of threads use it: that of the port's present document, which alone writes the fields for it, and those
/// that look for ports.
class PortInformation {
public:
  using Job = std::shared_ptr<PrintJobInfo>;

  explicit PortInformation(DWORD portHandle) : handle(portHandle), deviceHandle(portHandle) {}
  ~PortInformation();

  /// Null when there is none.
  Job findJob(DWORD spoolerJobId) const;
  /// Replaces one of the same id.
  void addJob(const Job& job);
  void removeJob(DWORD spoolerJobId);
  bool hasJobs() const { return !jobs_.get().empty(); }

  const DWORD handle;               // the spooler's
  std::atomic<DWORD> deviceHandle;  // for all calls to the device
  std::atomic<bool> isListed = false;
  /// Its device is gone, or is none of ours: it is left out everywhere, and goes with its last document.
  std::atomic<bool> isRemoved = false;
  Guarded<std::string> name, address;
  std::shared_ptr<OtherPort> other;  // null for a port of our own
  std::atomic<bool> isOwn = true;

  // The present document.

  std::atomic<DWORD> spoolerJobId = 0;
  bool showErrors = true;
  bool isPrinterOpened = false;
  bool isJobStarted = false;
  bool awaitsTrueEnd = false;  // the printer will say when this job's last page is out
  unsigned hostsLost = 0;      // before it was started
  DWORD lastStartTick = 0;     // 0: no write has come yet

private:
  Guarded<std::map<DWORD, Job>> jobs_;
};

}  // namespace kiv
