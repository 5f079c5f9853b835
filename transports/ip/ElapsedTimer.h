#pragma once
#include <windows.h>

#include <atomic>

namespace kiv {

/// Milliseconds since its start. The system's count begins anew every 49.7 days; the time over that moment
/// comes out 1 ms short.
class ElapsedTimer {
public:
  ElapsedTimer() { start(); }
  void start() { start_ = GetTickCount(); }
  DWORD elapsed() const { return elapsed(start_, GetTickCount()); }

  static constexpr DWORD elapsed(DWORD start, DWORD now) { return now - start - (now < start ? 1 : 0); }

private:
  std::atomic<DWORD> start_;  // set by whoever hears from a device, read by whoever watches it
};

}  // namespace kiv
