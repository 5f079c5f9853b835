#include "platform/devices/network/NetworkLoop.h"

#include <poll.h>
#include <sys/eventfd.h>

#include <algorithm>

namespace platform {
namespace {

// A wait that never ends would be too long for the machine's clocks.
std::chrono::nanoseconds boundedLook(const Deadline& deadline) {
  return std::min<std::chrono::nanoseconds>(deadline.nextLook(), std::chrono::hours(1));
}

}  // namespace

NetworkLoop::Inside::~Inside() {
  eventfd_write(loop_.wake_, 1);
}

bool NetworkLoop::Inside::waitFor(const std::function<bool()>& condition, const Deadline& deadline) {
  eventfd_write(loop_.wake_, 1);
  while (!condition()) {
    if (deadline.passed()) return false;
    loop_.changed_.wait_for(lock_, boundedLook(deadline));
  }
  return true;
}

NetworkLoop::NetworkLoop() : wake_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {}

std::shared_ptr<void> NetworkLoop::watch(int file, Step step, std::function<bool()> condition) {
  auto watch = std::make_shared<Watch>(Watch{file, std::move(step), std::move(condition)});
  watches_.push_back(watch);
  return watch;
}

void NetworkLoop::after(DWORD milliseconds, Step step) {
  appointments_.push_back({Deadline(milliseconds), std::move(step)});
}

void NetworkLoop::run() {
  for (;;) takeSteps();
}

void NetworkLoop::takeSteps() {
  std::vector<std::weak_ptr<Watch>> watches(1);
  std::vector<pollfd> files{{wake_, POLLIN, 0}};
  std::unique_lock lock(mutex_);
  std::erase_if(watches_, [](auto& watch) { return watch.expired(); });
  for (const auto& known : watches_)
    if (auto watch = known.lock(); !watch->condition || watch->condition()) {
      files.push_back({watch->file, POLLIN, 0});
      watches.push_back(known);
    }
  std::chrono::nanoseconds look = std::chrono::hours(1);
  for (const auto& appointment : appointments_) look = std::min(look, boundedLook(appointment.time));
  lock.unlock();

  timespec limit{look.count() / 1'000'000'000, look.count() % 1'000'000'000};
  ppoll(files.data(), files.size(), &limit, nullptr);

  lock.lock();
  eventfd_t wakes;
  eventfd_read(wake_, &wakes);
  for (size_t i = 1; i < files.size(); ++i)
    if (files[i].revents)
      if (auto watch = watches[i].lock()) watch->step();
  keepAppointments();
}

// A step may make new ones.
void NetworkLoop::keepAppointments() {
  auto later = std::stable_partition(appointments_.begin(), appointments_.end(),
                                     [](auto& appointment) { return appointment.time.passed(); });
  std::vector<Appointment> now(std::make_move_iterator(appointments_.begin()),
                               std::make_move_iterator(later));
  appointments_.erase(appointments_.begin(), later);
  for (const auto& appointment : now) appointment.step();
}

}  // namespace platform
