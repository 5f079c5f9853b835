#pragma once
// For tests.

#include "framework/base/Guarded.h"
#include "framework/threads/Event.h"

namespace kiv {

/// A value that threads change and one other waits for.
template <class Value>
class Watched {
public:
  Watched() = default;
  explicit Watched(Value value) : value_(std::move(value)) {}

  template <class Step>
  void change(Step step) {
    value_.change(step);
    changed_.set();
  }
  /// Answers what the step makes of the value once it is as wanted, or when that takes too long.
  template <class Condition, class Step>
  auto waitUntil(Condition isWanted, Step step) {
    while (!value_.change(isWanted) && changed_.wait(kPatience)) continue;
    return value_.change(step);
  }

private:
  static constexpr DWORD kPatience = 600'000;  // the clock may run fast

  Guarded<Value> value_;
  Event changed_{false};
};

}  // namespace kiv
