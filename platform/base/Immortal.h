#pragma once
#include <new>

namespace platform {

/// The one T of this process, built at first use and never destroyed: other threads and late static
/// destructors may still use it while the process ends.
template <class T>
T& immortal() {
  alignas(T) static unsigned char place[sizeof(T)];
  static T& object = *::new (place) T;
  return object;
}

}  // namespace platform
