#pragma once
// What happens to the device: a line for each event, for people, and every byte in a file, for tests.
//
//   0.012345 printer 0 < A5 00 06 50 05 00 00 00 00      seconds since the start, function, its pipe,
//   0.012501 printer 1 > A5 00 06 40 05 00 00 00 01      < from the host or > to it, one transfer

#include <chrono>
#include <fstream>
#include <mutex>
#include <string>

#include "platform/usb/device/UsbDevice.h"

namespace platform {

/// The device's functions, in the order of its interfaces.
enum Function : size_t { kPrinter, kScanner, kPanel };

class Diary {
public:
  /// In that Linux folder, which is made when it is not there.
  explicit Diary(const std::string& folder);

  /// Where a file of that name lies.
  std::string file(const std::string& name) const { return folder_ + '/' + name; }

  void tell(const std::string& line);
  /// The host has done something wrong.
  void fail(const std::string& line);
  bool hasFailures();

  void record(UsbPipeName pipe, char direction, const std::string& bytes);

private:
  const std::string folder_;
  const std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
  std::mutex lock_;  // guards what follows, and keeps lines whole
  std::ofstream bytes_;
  bool hasFailures_ = false;
};

}  // namespace platform
