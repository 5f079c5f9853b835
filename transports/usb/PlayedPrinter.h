#pragma once
// For tests: a printer at the other end of the wire.

#include <condition_variable>

#include "framework/Thread.h"
#include "platform/usb/TestDevice.h"
#include "transports/usb/ReadBreak.h"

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
    std::unique_lock lock(lock_);
    taken_.wait_for(lock, platform::kSoon, [&] { return writes_.size() >= count; });
    return writes_;
  }
  /// Answered to a write of that text.
  void answer(const std::string& request, const std::string& reply) {
    std::scoped_lock lock(lock_);
    answers_[request] = reply;
  }

  platform::UsbDevice device;

private:
  void take(ThreadRun& run) {
    while (!run.isStopping()) {
      auto data = device.take(platform::kPrintData, std::chrono::milliseconds(20));
      if (!data) continue;
      std::scoped_lock lock(lock_);
      writes_.push_back({data->bytes, data->handle});
      auto reply = answers_.find(data->bytes);
      if (reply != answers_.end()) device.send(platform::kReplies, reply->second);
      taken_.notify_all();
    }
  }

  std::mutex lock_;  // guards what follows
  std::condition_variable taken_;
  std::vector<Write> writes_;
  std::map<std::string, std::string> answers_{{std::string(kReadBreak), std::string(kReadBreak)}};
  Thread taker_{[this](ThreadRun& run) {
    take(run);
    return ERROR_SUCCESS;
  }};
};

}  // namespace kiv
