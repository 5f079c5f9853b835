/*
 * Counts the opens of each client and lets one job at a time own the device, all under one lock. A
 * job goes from beginJob through finishStart to endJob, which only stops it from being found.
 * Calls that hold it keep it alive, and the weak reference refuses a new job until they let go.
 */
#include "core/handles/DeviceClients.h"

namespace kiv {

void DeviceClients::addOpen(LONG clientId) {
  CriticalSectionLock lock(lock_);
  ++opens_[clientId];
}

DeviceClients::Closed DeviceClients::removeOpen(LONG clientId) {
  CriticalSectionLock lock(lock_);
  auto client = opens_.find(clientId);
  if (client == opens_.end()) return {};
  if (--client->second > 0) return {true, false, nullptr};
  opens_.erase(client);
  // Comes after the erase, so that empty means nobody is left, this client included. The owner may
  // be a client without an open.
  bool isLeftAlone = running_ && (running_->owner == clientId || opens_.empty());
  if (isLeftAlone) running_->isLeft = true;
  return {true, true, isLeftAlone ? running_ : nullptr};
}

int DeviceClients::beginJob(LONG clientId, JobUse& job) {
  CriticalSectionLock lock(lock_);
  if (!last_.expired()) return ERROR_ACCESS_DENIED;
  if (opens_.empty()) return ERROR_INVALID_FUNCTION;
  last_ = job = running_ = std::make_shared<Job>(clientId);
  return ERROR_SUCCESS;
}

bool DeviceClients::leaveCloseToStart(Job& job) {
  CriticalSectionLock lock(lock_);
  // Shares the lock with finishStart: a close is either in the count that the starter reads, or it
  // sees false and closes the device itself.
  if (job.isStarting_) ++job.closesOwed_;
  return job.isStarting_;
}

bool DeviceClients::isStarting(const Job& job) {
  CriticalSectionLock lock(lock_);
  return job.isStarting_;
}

int DeviceClients::finishStart(Job& job) {
  CriticalSectionLock lock(lock_);
  job.isStarting_ = false;
  return job.closesOwed_;
}

DeviceClients::JobUse DeviceClients::getJob() {
  CriticalSectionLock lock(lock_);
  return running_;
}

DeviceClients::JobUse DeviceClients::getJob(LONG owner) {
  JobUse job = getJob();
  return job && job->owner == owner ? job : nullptr;
}

void DeviceClients::endJob(const JobUse& job) {
  CriticalSectionLock lock(lock_);
  if (running_ == job) running_ = nullptr;
}

}  // namespace kiv
