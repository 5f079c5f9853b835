#pragma once
#include <atomic>
#include <chrono>
#include <cstdint>

namespace platform {

/// What the kernel counts from the machine's start, sleep included.
std::chrono::nanoseconds realTime();

/// run/clock, mapped by every process of a computer whose clock tests set: how far that clock is ahead of the
/// real one. A page of zeros is the real time.
class ClockPage {
public:
  struct Setting {
    int64_t since = 0;   // this holds from then on; real time, nanoseconds like all here
    int64_t offset = 0;  // how far ahead at that moment
    double gain = 0;     // how much further with each nanosecond: the speed less 1

    int64_t ahead(int64_t real) const {
      return offset + static_cast<int64_t>(static_cast<double>(real - since) * gain);
    }
  };

  Setting setting() const {
    for (;;) {
      uint32_t changes = changes_;
      const auto& current = settings_[changes % 2];
      Setting copy{current.since, current.offset, current.gain};
      if (changes_ == changes) return copy;
    }
  }

  /// For one writer at a time. It fills the setting that does not hold and then makes it hold: if it is
  /// killed on the way, nothing has changed, and no reader ever waits for it.
  void set(const Setting& setting) {
    auto& next = settings_[(changes_ + 1) % 2];
    next.since = setting.since;
    next.offset = setting.offset;
    next.gain = setting.gain;
    ++changes_;
  }

private:
  std::atomic<uint32_t> changes_;
  struct {
    std::atomic<int64_t> since, offset;
    std::atomic<double> gain;
  } settings_[2];
};

}  // namespace platform
