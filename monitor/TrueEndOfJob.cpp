/*
 * Holds sent documents until the printer reports their last page or waiting becomes pointless,
 * then marks them in the spooler's queue. Documents enter through queue and leave through
 * noteEnded, forget or the thread in run; a report only sets a flag and wakes that thread. Whoever
 * takes an entry out of queue_ under lock_ has it alone, and calls the device and the spooler
 * after letting go of the lock. An entry whose spooler queue cannot be opened is put back and
 * tried again. registrationLock_ separately guards the count of registrations for each device.
 */
#include "monitor/TrueEndOfJob.h"

#include <winspool.h>

#include "api/Events.h"
#include "framework/base/OsVersion.h"
#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "monitor/FamilyTexts.h"
#include "monitor/Monitor.h"
#include "monitor/SpoolerQueue.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

// Milliseconds between two passes of the thread when nothing wakes it. A passed time limit can
// thus be noticed about ten seconds late.
constexpr DWORD kPause = 10000;
constexpr DWORD kNoLimit = 0xFFFFFFFF;
constexpr DWORD kMinute = 60000;

/// What is written when a job is marked: because the printer has reported its end, or without that.
struct Lines {
  const char *ejected, *notEjected, *noQueue, *lastJob;
};
constexpr Lines kReportedLines = {
    "::teojNotificationCallback() ::SetJob(LAST_PAGE_EJECTED) was successful",
    "teojNotificationCallback() ::SetJob(LAST_PAGE_EJECTED) for jobId = % failed with error= %",
    "::teojNotificationCallback() ::OpenPrinter() error=%",
    "::teojNotificationCallback() No more jobs pending, unregister for notifications"};
constexpr Lines kUnreportedLines = {
    "PrintMonitor::controlTeojTimeouts() ::SetJob(LAST_PAGE_EJECTED) was successful for jobId = %",
    "PrintMonitor::controlTeojTimeouts() ::SetJob(LAST_PAGE_EJECTED) for jobId = % failed with error= %",
    nullptr, "No more teoj jobs pending, unregister for notifications."};

}  // namespace

// The report and the end of the spooler's call may come in either order, so each has its own flag,
// and isDue puts them together.
struct TrueEndOfJob::Waiting {
  Ports::Port port;
  PortInformation::Job job;
  DWORD deviceHandle;
  // Tick count when the document was queued: the time limit runs from the end of sending, not from
  // the start of the job.
  DWORD since;
  unsigned hostsLost;  // before its own
  bool isReported = false;
  bool hasEnded = false;    // the spooler's call is through
  bool isReleased = false;  // the device is closed, but the spooler could not be told yet

  // hasEnded is required in every case; a report or a late hour alone is not enough. With a limit
  // of 300000 and since at 1000, tick 301000 is not late yet and 301001 is.
  bool isDue(DWORD limit) const {
    // Reports of a host that has died never come.
    bool isLate =
        hostsLost != monitor().countLostHosts() || (limit != kNoLimit && GetTickCount() - since > limit);
    return hasEnded && (isReported || isLate);
  }
  const Lines& getLines() const { return isReported ? kReportedLines : kUnreportedLines; }
};

TrueEndOfJob& TrueEndOfJob::getInstance() {
  static TrueEndOfJob instance;
  return instance;
}

// A query that fails counts as "not enabled". The document then counts as printed once its job has
// ended without error.
bool TrueEndOfJob::isEnabled(DWORD deviceHandle) {
  if (OsVersion::getInstance().isWin9x()) return false;
  LONG enabled = 0;
  int code = monitor().throughHost([&](KivClient& client) {
    return client.getLongPrinter(deviceHandle, static_cast<const char*>(property::kTrueEndOfJob), &enabled);
  });
  return code == ERROR_SUCCESS && enabled != 0;
}

int TrueEndOfJob::registerFor(DWORD deviceHandle) {
  CriticalSectionLock lock(registrationLock_);
  int code = monitor().throughHost([&](KivClient& client) {
    return client.registerForNotificationsPrinter(deviceHandle, PRINTER_NOTIFICATIONS, &onNotification);
  });
  // Only a successful registration is counted. Each one has to be matched by one release, or the
  // device stays registered.
  if (code == ERROR_SUCCESS) ++registrations_[deviceHandle];
  return code;
}

// The handle and the host count are copied, because the port's own hostsLost is overwritten when
// the next document starts.
void TrueEndOfJob::queue(const Ports::Port& port, const PortInformation::Job& job) {
  auto waiting =
      std::make_shared<Waiting>(Waiting{port, job, port->deviceHandle, GetTickCount(), port->hostsLost});
  CriticalSectionLock lock(lock_);
  keep(waiting);
  logDetail("Just added entry to teojQueue_, spoolerJobId = %", job->getSpoolerJobId());
}

void TrueEndOfJob::keep(const std::shared_ptr<Waiting>& job) {
  // An entry already there under the same number is kept, and the new one is dropped.
  queue_.try_emplace(job->job->getSpoolerJobId(), job);
  if (isRunning_) return;
  // One that has run before has let go of the lock with its last step.
  thread_ = std::make_unique<Thread>([this](ThreadRun& run) { return this->run(run); });
  // If the thread cannot be started the flag stays false, and the next call of keep tries again.
  // The entry remains in the queue meanwhile.
  isRunning_ = guard([this] { thread_->start(); }) == ERROR_SUCCESS;
  logDetail("PrintMonitor::endDocPort, just started controlTeojTimeouts thread");
}

// When the report has come first, the document is marked right here; otherwise it stays for the
// thread. markWhenDue is called outside the block because it takes lock_ itself and calls the
// spooler.
void TrueEndOfJob::noteEnded(DWORD spoolerJobId) {
  {
    CriticalSectionLock lock(lock_);
    if (auto job = queue_.find(spoolerJobId); job != queue_.end()) job->second->hasEnded = true;
  }
  markWhenDue(spoolerJobId);
}

void TrueEndOfJob::forget(DWORD spoolerJobId) {
  std::shared_ptr<Waiting> job;
  {
    CriticalSectionLock lock(lock_);
    auto entry = queue_.find(spoolerJobId);
    if (entry == queue_.end()) return;
    // Moved out before the erase, so that the object outlives its entry and can be released
    // without the lock.
    job = std::move(entry->second);
    queue_.erase(entry);
  }
  release(*job);
}

int TrueEndOfJob::onNotification(DWORD handle, DWORD category, DWORD id, const BYTE* data, DWORD size, LONG) {
  // Two bytes are read below, so a shorter report is ignored. Other notifications are answered
  // with success.
  if (category != PRINTER_NOTIFICATIONS || id != NOTIFICATION_TRUE_END_OF_JOB || size < sizeof(WORD))
    return ERROR_SUCCESS;
  // Low byte first: 0x34 0x12 gives 0x1234.
  return getInstance().noteReport(handle, static_cast<WORD>(data[0] | data[1] << 8));
}

/// The printer knows only the lower half of the spooler's number.
int TrueEndOfJob::noteReport(DWORD deviceHandle, WORD spoolerJobId) {
  logDetail("::teojNotificationCallback() jobId = %", spoolerJobId);
  CriticalSectionLock lock(lock_);
  for (auto& [id, job] : queue_) {
    // Compares the lower 16 bits only: a report of 0x2345 fits the spooler's number 0x12345. The
    // device has to match as well, since two devices may report the same number.
    if (job->deviceHandle != deviceHandle || static_cast<WORD>(id) != spoolerJobId) continue;
    job->isReported = true;
    wake_.set();
    return ERROR_SUCCESS;
  }
  log(category::kPrintMonitor, kLogError,
      [&] { return StringBuilder("teojCallback JobInfo was not found.  SpoolerId = ") << spoolerJobId; });
  return ERROR_NOT_FOUND;
}

std::shared_ptr<TrueEndOfJob::Waiting> TrueEndOfJob::takeDue(DWORD spoolerJobId) {
  // Read before the lock is taken, so that access to the settings does not hold up noteReport.
  DWORD limit = getTimeLimit();
  CriticalSectionLock lock(lock_);
  auto entry = queue_.find(spoolerJobId);
  if (entry == queue_.end() || !entry->second->isDue(limit)) return nullptr;
  std::shared_ptr<Waiting> job = std::move(entry->second);
  // The check and the removal happen under one lock, so of two callers only one gets the document.
  queue_.erase(entry);
  return job;
}

// Releases the device first, whether or not the spooler can be told. When its queue cannot be
// opened, the entry goes back with its flags: it is tried again on a later pass, and isReleased
// keeps the device from being closed twice.
void TrueEndOfJob::markWhenDue(DWORD spoolerJobId) {
  std::shared_ptr<Waiting> job = takeDue(spoolerJobId);
  if (!job) return;
  release(*job);
  if (mark(*job)) {
    Ports::getInstance().removeJob(job->port->handle, spoolerJobId);
    return;
  }
  CriticalSectionLock lock(lock_);
  keep(job);
}

// Answers true even when SetJob fails, which is only logged. Only a queue that cannot be opened
// leads to another try.
bool TrueEndOfJob::mark(const Waiting& job) {
  DWORD id = job.job->getSpoolerJobId();
  if (!job.isReported)
    logDetail("PrintMonitor::controlTeojTimeouts() the timeout period has elapsed for spoolerJobId = %", id);
  const Lines& lines = job.getLines();
  SpoolerQueue queue(job.job->getWideName());
  if (!queue) {
    logDetail(lines.noQueue, GetLastError());
    return false;
  }
  bool isMarked = queue.mark(id, JOB_CONTROL_LAST_PAGE_EJECTED);
  logDetail(isMarked ? lines.ejected : lines.notEjected, id, GetLastError());
  return true;
}

/// Gives back what the job's start took: its registration, and its open of the device.
void TrueEndOfJob::release(Waiting& job) {
  if (std::exchange(job.isReleased, true)) return;
  {
    CriticalSectionLock lock(registrationLock_);
    // With two documents on one device the first release brings the count from 2 to 1 and the
    // registration stays; the second brings it to 0 and ends it.
    if (--registrations_[job.deviceHandle] <= 0) {
      registrations_.erase(job.deviceHandle);
      logDetail(job.getLines().lastJob);
      monitor().throughHost(
          [&](KivClient& client) { return client.unregisterForNotificationsPrinter(job.deviceHandle); });
    }
  }
  // Done for each document, as each start opened the device once. It comes after the
  // unregistering, which still uses the handle.
  monitor().throughHost([&](KivClient& client) { return client.closePrinter(DWORD{job.deviceHandle}); });
}

DWORD TrueEndOfJob::run(ThreadRun& run) {
  logDetail("+PrintMonitor::controlTeojTimeouts() thread started");
  // The stop event comes first: when both are signalled, the wait reports the lower index, so
  // stopping wins over another pass.
  HANDLE events[] = {run.getStopEvent(), wake_.getHandle()};
  while (WaitForMultipleObjects(2, events, FALSE, kPause) != WAIT_OBJECT_0) {
    std::vector<DWORD> ids;
    {
      CriticalSectionLock lock(lock_);
      // The numbers are copied because markWhenDue takes lock_ itself and removes entries, which
      // must not happen while the map is being walked.
      for (auto& [id, job] : queue_) ids.push_back(id);
    }
    for (DWORD id : ids) markWhenDue(id);
    CriticalSectionLock lock(lock_);
    // The look at the queue and the clearing of isRunning_ share one lock. A document added before
    // it keeps the thread going, and one added after it makes keep start a new thread; none is
    // left without one.
    if (!queue_.empty()) continue;
    isRunning_ = false;
    break;
  }
  logDetail("-PrintMonitor::controlTeojTimeouts() thread exited");
  return 0;
}

// The setting is in minutes, the answer in milliseconds: 5 becomes 300000. kNoLimit is passed on
// unmultiplied, since isDue compares with exactly that value.
DWORD TrueEndOfJob::getTimeLimit() {
  DWORD minutes = kNoLimit;
  LocalizedSettings().getLongDefault("Ip1\\Settings\\", "TeojTimeout", minutes, kNoLimit, kSharedKey);
  return minutes == kNoLimit ? kNoLimit : minutes * kMinute;
}

void TrueEndOfJob::stop() {
  // Declared outside the block, so that the Thread is destroyed after lock_ is free: run needs
  // that lock to finish its pass.
  std::unique_ptr<Thread> thread;
  {
    CriticalSectionLock lock(lock_);
    thread = std::move(thread_);
    isRunning_ = false;
  }
}

}  // namespace kiv
