#pragma once
#include <cstdint>

namespace kiv {

/// From one measure to another, to the nearest.
constexpr int rescale(int length, int to, int from) {
  return static_cast<int>((int64_t{length} * to + from / 2) / from);
}

}  // namespace kiv
