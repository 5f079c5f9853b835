#pragma once
#include "tests/kit/ToldClient.h"
#include "tests/usb/KivFixture.h"
#include "transports/usb/PlayedPrinter.h"

namespace kiv {

/// A Cpd all-in-one on port 1, played by the test: printer 8193, scanner 8593 and panel 8393.
class UsbStory : public KivFixture, protected ToldClient {
protected:
  using KivFixture::Lines;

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

  PlayedPrinter printer_;

private:
  size_t seen_ = 0;
};

}  // namespace kiv
