#pragma once
#include <cmath>
#include <limits>
#include <numeric>
#include <span>

namespace platform::raster {

/// Where in its dashes a pen is.
class Dashes {
public:
  Dashes(std::span<const int> lengths, double walked) : lengths_(lengths) {
    const double period = std::accumulate(lengths.begin(), lengths.end(), 0.0);
    if (period <= 0) {
      left_ = std::numeric_limits<double>::infinity();
      return;
    }
    // With an odd number of lengths what was drawn is left out the next time.
    draws_ = lengths.size() % 2 == 0 || std::fmod(walked, 2 * period) < period;
    left_ = lengths[0];
    walk(std::fmod(walked, period));
  }

  bool draws() const { return draws_; }
  /// How far until that changes.
  double left() const { return left_; }
  void walk(double length) {
    for (left_ -= length; left_ <= 0; left_ += lengths_[next_]) {
      next_ = (next_ + 1) % lengths_.size();
      draws_ = !draws_;
    }
  }

private:
  std::span<const int> lengths_;
  size_t next_ = 0;
  double left_ = 0;
  bool draws_ = true;
};

}  // namespace platform::raster
