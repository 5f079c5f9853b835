#pragma once
// A page of memory that processes share through a file.
//
// Whoever may write such a file may also cut it off, and then the next touch of the page would end every program that
// has mapped it. So the signal that this raises makes the file whole again, with zeros, and the program goes on:
// whoever shares a page with strangers can live with any value in it.

#include <memory>
#include <type_traits>

#include "platform/base/Inner.h"

namespace platform {

constexpr size_t kSharedPageSize = 4096;

/// Null with errno. The file of a page to write must stay open as long as the page.
PLATFORM_INNER void* mapSharedPage(int file, bool toWrite);
PLATFORM_INNER void unmapSharedPage(const volatile void* page);

struct UnmapPage {
  void operator()(const volatile void* page) const { unmapSharedPage(page); }
};

/// A T that processes share through a file; for a const T only to read.
template <class T>
using SharedPage = std::unique_ptr<T, UnmapPage>;

template <class T>
SharedPage<T> sharePage(int file) {
  static_assert(sizeof(T) < kSharedPageSize);  // the last byte makes the file whole
  return SharedPage<T>(static_cast<T*>(mapSharedPage(file, !std::is_const_v<T>)));
}

}  // namespace platform
