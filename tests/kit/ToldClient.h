#pragma once
#include <gtest/gtest.h>

#include "framework/base/StringBuilder.h"
#include "tests/kit/Watched.h"

namespace kiv {

/// The callbacks of the client 7. What it is told is written down a line each: "alert of 8193: a5 00 ...".
class ToldClient {
protected:
  using Lines = std::vector<std::string>;

  static int onAlert(DWORD handle, const BYTE* alert, DWORD size, LONG clientId) {
    return note(clientId, "alert", handle, alert, size);
  }
  static int onNotification(DWORD handle, DWORD category, DWORD id, const BYTE* data, DWORD size,
                            LONG clientId) {
    return note(clientId, "notification " + std::to_string(category) + " " + std::to_string(id), handle, data,
                size);
  }
  static int onReport(LONG clientId, DWORD handle, const BYTE* report, DWORD size) {
    return note(clientId, "report", handle, report, size);
  }
  static int onAsyncData(LONG clientId, LONG, DWORD handle, DWORD kind, const BYTE* data, DWORD size) {
    return note(clientId, "data " + std::to_string(kind), handle, data, size);
  }

  /// All that the client was told since the last time, once there is so much.
  static Lines take(size_t count = 0) {
    return told_.waitUntil([=](const Lines& told) { return told.size() >= count; },
                           [](Lines& told) { return std::exchange(told, {}); });
  }

private:
  static int note(LONG clientId, const std::string& what, DWORD handle, const BYTE* bytes, DWORD size) {
    EXPECT_EQ(clientId, 7);
    std::string line = what + " of " + std::to_string(handle);
    if (bytes) line += ": " + toHexString(bytes, static_cast<int>(size), true);
    told_.change([&](Lines& told) { told.push_back(line); });
    return 0;
  }

  static inline Watched<Lines> told_;
};

}  // namespace kiv
