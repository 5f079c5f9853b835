#pragma once
#include <atomic>
#include <functional>

#include "framework/base/CriticalSection.h"

namespace kiv {

/// A device's current state, and the lock under which its operations run one after the other. States are
/// constant objects without data of their own, made when the module is loaded; what they work on is the
/// device. Each has an operation doEnterState(Owner&).
///
///   int CpdHid::doOpen() { return states_.run(&CpdHidState::doOpen); }
template <class Owner, class State>
class StateMachine {
public:
  StateMachine(Owner& owner, const State& first) : owner_(owner), state_(&first) {}

  /// May be another one a moment later, unless the caller holds the lock. An operation that has changed the
  /// state on its way has to ask again.
  const State& current() const { return *state_; }
  bool is(const State& state) const { return state_ == &state; }
  CriticalSection& getLock() { return lock_; }

  template <class Base, class Result, class... Parameters, class... Arguments>
  Result run(Result (Base::*operation)(Owner&, Parameters...) const, Arguments&&... arguments) {
    CriticalSectionLock lock(lock_);
    return (current().*operation)(owner_, std::forward<Arguments>(arguments)...);
  }

  void enter(const State& next) {
    CriticalSectionLock lock(lock_);
    state_ = &next;
    next.doEnterState(owner_);
  }

  /// The change for a transport's threads, which must not wait for the lock: only from the state that they
  /// saw, else it answers false and nothing happens.
  bool replace(const State& expected, const State& next) {
    const State* seen = &expected;
    if (!state_.compare_exchange_strong(seen, &next)) return false;
    next.doEnterState(owner_);
    return true;
  }

private:
  Owner& owner_;
  CriticalSection lock_;
  std::atomic<const State*> state_;
};

}  // namespace kiv
