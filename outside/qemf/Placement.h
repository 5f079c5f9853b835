#pragma once
#include <windows.h>

#include <algorithm>
#include <cstdint>
#include <optional>

namespace kiv {

/// Where a page's dots come to lie on what is printed: nearer together or farther apart, but along the same axes.
/// Nothing lies very far from the page, whatever its journal says: nobody shall have to follow it there.
struct Placement {
  struct Axis {
    LONG before = 0;  // the dots that lie before the page's first one
    LONG multiply = 1, divide = 1;
    LONG offset = 0;

    LONG scale(int64_t length) const { return round(length * multiply); }
    LONG operator()(int64_t place) const {
      return round((place + before) * multiply + int64_t{offset} * divide);
    }

  private:
    /// Always to the left.
    LONG round(int64_t product) const {
      constexpr int64_t kFar = 1 << 18;
      return static_cast<LONG>(std::clamp((product - (product < 0 ? divide - 1 : 0)) / divide, -kFar, kFar));
    }
  };

  struct Part {
    LONG x, y, width, height;

    bool touches(const RECT& band) const {
      const int64_t right = int64_t{x} + width, bottom = int64_t{y} + height;
      return x < band.right && y < band.bottom && right > band.left && bottom > band.top;
    }
  };
  POINT operator()(POINT point) const { return {x(point.x), y(point.y)}; }
  /// What can be seen remains to be seen.
  Part operator()(const Part& part) const {
    auto size = [](const Axis& axis, LONG begin, LONG length) {
      return length > 0 ? std::max<LONG>(axis(int64_t{begin} + length) - axis(begin), 1) : 0;
    };
    return {x(part.x), y(part.y), size(x, part.x, part.width), size(y, part.y, part.height)};
  }
  /// Of pens and letters.
  LONG scale(LONG length) const { return length > 0 ? std::max<LONG>(y.scale(length), 1) : length; }

  Axis x, y;
  std::optional<RECT> limits;  // nothing of the page shows outside, whatever it does
};

}  // namespace kiv
