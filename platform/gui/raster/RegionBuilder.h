#pragma once
#include "platform/gui/raster/Region.h"

namespace platform::raster {

/// Builds a region from the top down: a band's borders from left to right, then endBand().
class RegionBuilder {
public:
  std::vector<int>& borders() { return region_.borders_; }
  bool isBandEmpty() const { return region_.borders_.size() == first_; }

  /// Adds a run that begins no further left than the one before it.
  void addRun(int left, int right) {
    std::vector<int>& borders = region_.borders_;
    if (!isBandEmpty() && left <= borders.back()) {
      borders.back() = std::max(borders.back(), right);
    } else {
      borders.push_back(left);
      borders.push_back(right);
    }
  }

  void endBand(int top, int bottom) {
    if (isBandEmpty()) return;
    std::vector<int>& borders = region_.borders_;
    std::vector<Region::Band>& bands = region_.bands_;
    const Rect runs = {borders[first_], top, borders.back(), bottom};
    region_.bounds_ = bands.empty() ? runs
                                    : Rect{std::min(region_.bounds_.left, runs.left), region_.bounds_.top,
                                           std::max(region_.bounds_.right, runs.right), bottom};
    if (!bands.empty() && bands.back().bottom == top &&
        std::equal(borders.begin() + above_, borders.begin() + first_, borders.begin() + first_,
                   borders.end())) {
      borders.resize(first_);
      bands.back().bottom = bottom;
      return;
    }
    bands.push_back({top, bottom, borders.size()});
    above_ = first_;
    first_ = borders.size();
  }

  Region done() { return std::move(region_); }

private:
  Region region_;
  /// Where the borders of this band begin, and those of the one above it.
  size_t first_ = 0;
  size_t above_ = 0;
};

}  // namespace platform::raster
