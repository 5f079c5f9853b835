/*
 * Keeps the unfinished documents of a port by the spooler's job id. Jobs are shared, so one that
 * was found stays valid after removeJob().
 */
#include "monitor/PortInformation.h"

#include "framework/log/Logger.h"

namespace kiv {

// Jobs still here were never finished. They are only logged, and the map releases them afterwards.
PortInformation::~PortInformation() {
  for (const auto& [id, job] : jobs_.get())
    log(category::kPrintMonitor, kLogDetail, [id = id] {
      return StringBuilder("PortInformation Destructor deleting Job Info Struct. SpoolerJobId = ") << id;
    });
}

PortInformation::Job PortInformation::findJob(DWORD spoolerJobId) const {
  // Searches a copy, so changes by other threads cannot invalidate the iterator.
  auto jobs = jobs_.get();
  auto job = jobs.find(spoolerJobId);
  return job == jobs.end() ? nullptr : job->second;
}

void PortInformation::addJob(const Job& job) {
  jobs_.change([&](auto& jobs) { jobs[job->getSpoolerJobId()] = job; });
}

void PortInformation::removeJob(DWORD spoolerJobId) {
  jobs_.change([&](auto& jobs) { jobs.erase(spoolerJobId); });
}

}  // namespace kiv
