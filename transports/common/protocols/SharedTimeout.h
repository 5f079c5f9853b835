#pragma once
#include <windows.h>

#include <atomic>

#include "framework/settings/Brand.h"

namespace kiv {

/// A time limit of all protocols of one kind in a transport. Any thread may ask.
class SharedTimeout {
public:
  constexpr explicit SharedTimeout(DWORD milliseconds)
      : default_(milliseconds), milliseconds_(milliseconds) {}

  DWORD get() const { return milliseconds_; }
  /// Takes it from the settings, the product's own or those that all products share. It is created there with its
  /// present value when missing. A later one replaces an earlier one.
  void read(const char* subKey, const char* name, KeySelector selector = kProductKey);

private:
  const DWORD default_;
  std::atomic<DWORD> milliseconds_;
};

}  // namespace kiv
