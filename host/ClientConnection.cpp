#include "host/ClientConnection.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "host/EventClients.h"

namespace kiv {

class ClientConnection::Job {
public:
  Job() { ++running_; }
  ~Job() {
    endedAt_ = GetTickCount();
    --running_;
  }
  Job(const Job&) = delete;

  static bool areRunning() {
    constexpr DWORD kPause = 1000;
    return running_ > 0 || (endedAt_ && GetTickCount() - endedAt_ < kPause);
  }

private:
  static inline std::atomic<int> running_ = 0;
  static inline std::atomic<DWORD> endedAt_ = 0;  // the last one
};

ClientConnection::ClientConnection() {
  EventClients::add(outbox_);
}

void ClientConnection::end() {
  std::vector<Registration> registrations;
  std::vector<Use> opens;
  decltype(jobs_) jobs;  // end with their devices
  {
    CriticalSectionLock lock(lock_);
    registrations.swap(registrations_);
    opens.swap(opens_);
    jobs.swap(jobs_);
  }
  outbox_->close();
  EventClients::remove(outbox_);
  std::map<DWORD, std::vector<Use>> devices;
  for (const Registration& registration : registrations) devices[registration.handle].push_back(registration);
  for (const Use& open : opens) devices[open.handle].push_back(open);
  std::vector<std::unique_ptr<Thread>> threads;  // their ends are waited for
  for (const auto& [handle, uses] : devices) {
    auto giveBack = [&uses](auto&&...) -> DWORD {
      for (const Use& use : uses) use.giveBack(use.clientId, use.handle);
      return ERROR_SUCCESS;
    };
    threads.push_back(std::make_unique<Thread>(giveBack));
    if (guard([&] { threads.back()->launch(); }) != ERROR_SUCCESS) giveBack();
  }
}

LONG ClientConnection::getId(LONG* clientId, const char* computer) {
  LONG code = KivSystem::getInstance().call<api::KivGetClientId>(clientId, computer);
  if (code == ERROR_SUCCESS) outbox_->addClient(*clientId);
  return code;
}

LONG ClientConnection::startJob(LONG clientId, DWORD handle, const std::function<LONG()>& start) {
  auto job = std::make_shared<Job>();  // before the first byte leaves
  const LONG code = start();
  if (code != ERROR_SUCCESS) return code;
  CriticalSectionLock lock(lock_);
  jobs_[{clientId, handle}] = std::move(job);
  return code;
}

void ClientConnection::noteJobEnded(LONG clientId, DWORD handle) {
  CriticalSectionLock lock(lock_);
  jobs_.erase({clientId, handle});
}

bool ClientConnection::areJobsRunning() {
  return Job::areRunning();
}

void ClientConnection::noteOpened(const Use& open) {
  CriticalSectionLock lock(lock_);
  opens_.push_back(open);
}

void ClientConnection::noteClosed(const Use& open) {
  std::vector<Outbox::Left> left;
  {
    CriticalSectionLock lock(lock_);
    auto found = std::ranges::find(opens_, open);
    if (found != opens_.end()) opens_.erase(found);
    if (std::ranges::find(opens_, open) != opens_.end()) return;
    jobs_.erase({open.clientId, open.handle});
    // Under the lock: who opens the device at this moment registers for it only later.
    for (const Registration& registration : registrations_)
      if (registration.clientId == open.clientId && registration.handle == open.handle &&
          !registration.outlivesClose)
        left.push_back(outbox_->leave(registration.kind, open.clientId, open.handle));
  }
  for (const Outbox::Left& each : left) outbox_->waitFor(each.call);
}

void ClientConnection::noteListening(const Registration& registration, IUnknown* sink, bool keepsEarlier) {
  outbox_->listen(registration.kind, registration.clientId, registration.handle, sink, keepsEarlier);
  CriticalSectionLock lock(lock_);
  if (std::ranges::find(registrations_, registration) == registrations_.end())
    registrations_.push_back(registration);
}

void ClientConnection::noteLeft(const Registration& registration) {
  {
    CriticalSectionLock lock(lock_);
    std::erase(registrations_, registration);
  }
  outbox_->waitFor(outbox_->leave(registration.kind, registration.clientId, registration.handle).call);
}

}  // namespace kiv
