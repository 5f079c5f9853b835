#pragma once
#include <new>

#include "framework/base/Exception.h"

namespace kiv {

/// Runs the opening of a connection and answers its code, or that of what it raised: 8 when there is no memory
/// for it.
template <std::invocable Open>
int guardOpen(Open open) noexcept {
  return guard([&] {
    try {
      return open();
    } catch (const std::bad_alloc&) {
      return static_cast<int>(ERROR_NOT_ENOUGH_MEMORY);
    }
  });
}

}  // namespace kiv
