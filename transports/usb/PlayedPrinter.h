#pragma once
// For tests: a printer at the other end of the wire.

#include "framework/threads/Thread.h"
#include "platform/devices/usb/TestDevice.h"
#include "tests/kit/Watched.h"
#include "transports/usb/search/ReadBreak.h"

namespace kiv {

/// An all-in-one whose printer takes what is written, remembers it, and sends the ReadBreak packet back. Further
/// answers are the test's.
class PlayedPrinter {
public:
  struct Write {
    std::string bytes;
    uint32_t handle;  // counts the opens
  };

  PlayedPrinter() {
    device.plug(platform::kAllInOne);
    taker_.start();
  }

  /// The writes until now, once there are so many.
  std::vector<Write> waitForWrites(size_t count) {
    return writes_.waitUntil([&](auto& writes) { return writes.size() >= count; },
                             [](auto& writes) { return writes; });
  }
  /// Answered to a write of that text.
  void answer(const std::string& request, const std::string& reply) { answer(request, std::vector{reply}); }
  /// The same in several transfers.
  void answer(const std::string& request, const std::vector<std::string>& replies) {
    answers_.change([&](Answers& answers) { answers[request] = replies; });
  }

  platform::UsbDevice device;

private:
  using Answers = std::map<std::string, std::vector<std::string>>;

  void take(ThreadRun& run) {
    while (!run.isStopping()) {
      auto data = device.take(platform::kPrintData, std::chrono::milliseconds(20));
      if (!data) continue;
      // Whoever has waited for this write may change the answer to the next one.
      const auto replies = answers_.change([&](Answers& answers) { return answers[data->bytes]; });
      writes_.change([&](auto& writes) { writes.push_back({data->bytes, data->handle}); });
      for (const std::string& reply : replies) device.send(platform::kReplies, reply);
    }
  }

  Watched<std::vector<Write>> writes_;
  Guarded<Answers> answers_{Answers{{std::string(kReadBreak), {std::string(kReadBreak)}}}};
  Thread taker_{[this](ThreadRun& run) {
    take(run);
    return ERROR_SUCCESS;
  }};
};

}  // namespace kiv
