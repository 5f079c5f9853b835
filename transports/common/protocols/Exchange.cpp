#include "transports/common/protocols/Exchange.h"

#include <utility>

namespace kiv {

void Exchange::begin(Test test) {
  CriticalSectionLock lock(lock_);
  test_ = std::move(test);
  ++request_;
  isAnswered_ = isDisturbed_ = false;
  reply_.clear();
  event_.reset();
}

void Exchange::end() {
  CriticalSectionLock lock(lock_);
  test_ = nullptr;
}

std::optional<Exchange::Arrival> Exchange::examine(const Data& block) {
  CriticalSectionLock lock(lock_);
  if (!test_) return std::nullopt;
  return Arrival{request_, test_(block), block};
}

void Exchange::settle(std::optional<Arrival> arrival) {
  CriticalSectionLock lock(lock_);
  if (!arrival || !test_ || arrival->request != request_ || isAnswered_) return;
  (arrival->isAnswer ? isAnswered_ : isDisturbed_) = true;
  reply_ = std::move(arrival->block);
  event_.set();
}

void Exchange::prolong() {
  CriticalSectionLock lock(lock_);
  isDisturbed_ = true;
  event_.set();
}

Exchange::Outcome Exchange::wait(DWORD milliseconds) {
  event_.wait(milliseconds);
  CriticalSectionLock lock(lock_);
  if (isAnswered_) return kAnswered;
  event_.reset();
  return std::exchange(isDisturbed_, false) ? kDisturbed : kSilence;
}

Data Exchange::getReply() {
  CriticalSectionLock lock(lock_);
  return reply_;
}

}  // namespace kiv
