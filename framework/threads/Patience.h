#pragma once
#include <windows.h>

namespace kiv {

/// A time limit that begins with it.
class Patience {
public:
  explicit Patience(DWORD milliseconds) : milliseconds_(milliseconds) {}
  /// What is left of it. Keeps so much back.
  DWORD getLeft(DWORD reserve = 0) const {
    DWORD used = GetTickCount() - begin_ + reserve;
    return used < milliseconds_ ? milliseconds_ - used : 0;
  }

private:
  const DWORD milliseconds_;
  const DWORD begin_ = GetTickCount();
};

}  // namespace kiv
