#pragma once
#include <atomic>

namespace kiv {

/// How many use a thing at the moment.
class SharedCount {
public:
  void clear() { count_ = 0; }
  /// Both answer the new value.
  int increment() { return ++count_; }
  /// A count of 0 stays as it is and answers -1: nobody has left.
  int decrement() {
    int count = count_;
    while (count > 0 && !count_.compare_exchange_weak(count, count - 1)) continue;
    return count - 1;
  }
  bool equals(const SharedCount& other) const { return count_ == other.count_; }
  bool isZero() const { return count_ == 0; }

private:
  std::atomic<int> count_ = 0;
};

}  // namespace kiv
