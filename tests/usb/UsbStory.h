#pragma once
#include "tests/usb/KivFixture.h"
#include "transports/usb/PlayedPrinter.h"

namespace kiv {

/// A Cpd all-in-one on port 1, played by the test: printer 8193, scanner 8593 and panel 8393. What the client 7 is
/// told is written down a line each: "alert 8193: a5 00 ...".
class UsbStory : public KivFixture {
protected:
  static constexpr char kRequestSerialNumber[] = "A5 00 07 50 E0 81 00 02 00 16";
  static constexpr char kStartJob[] = "A5 00 06 50 05 00 00 00 00";
  static constexpr char kEndJob[] = "A5 00 06 50 05 01 00 00 07";
  static constexpr char kIsPrinted[] = "A5 00 08 50 05 02 00 00 00 00 01";
  static constexpr char kEndReading[] = "A5 00 0C 50 03 04 'ReadBreak'";

  UsbStory() {
    answer(kRequestSerialNumber, {"A5 00 0E 50 E0 81 00 02 00 16 06 'AB12  '"});
    answer(kStartJob, {"A5 00 06 40 05 00 00 00 07"});
    answer(kEndJob, {"A5 00 03 40 05 01"});
    answer(kIsPrinted, {"A5 00 17 40 05 02 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00"});
    take();
  }

  /// The printer's, to a write of these bytes: a transfer each.
  void answer(const char* request, const Lines& replies) {
    Lines transfers;
    for (const std::string& reply : replies) transfers.push_back(parse(reply));
    printer_.answer(parse(request), transfers);
  }
  void send(platform::UsbPipeName pipe, const char* bytes) { printer_.device.send(pipe, parse(bytes)); }

  /// What the printer got since the last time, once there is so much; each write in an open of its own.
  Lines taken(size_t count) {
    Lines bytes;
    auto writes = printer_.waitForWrites(seen_ + count);
    for (; seen_ < writes.size(); ++seen_) {
      EXPECT_TRUE(seen_ == 0 || writes[seen_].handle != writes[seen_ - 1].handle);
      bytes.push_back(writes[seen_].bytes);
    }
    return bytes;
  }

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

  PlayedPrinter printer_;

private:
  static int note(LONG clientId, const std::string& what, DWORD handle, const BYTE* bytes, DWORD size) {
    EXPECT_EQ(clientId, 7);
    std::string line = what + " of " + std::to_string(handle);
    if (bytes) line += ": " + toHexString(bytes, static_cast<int>(size), true);
    told_.change([&](Lines& told) { told.push_back(line); });
    return 0;
  }

  static inline Watched<Lines> told_;
  size_t seen_ = 0;
};

}  // namespace kiv
