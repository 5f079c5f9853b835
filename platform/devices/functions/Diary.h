#pragma once
// What happens to the device: a line for each event, for people, and every byte in a file, for tests.
//
//   0.012345 printer 0 < A5 00 06 50 05 00 00 00 00      seconds since the start, function and pipe or what the line
//   0.012501 printer 1 > A5 00 06 40 05 00 00 00 01      calls its places, < from the host or > to it, one transfer

#include <chrono>
#include <fstream>
#include <mutex>
#include <string>

namespace platform {

class Diary {
public:
  /// In that Linux folder, which is made when it is not there. The name stands before the lines for people, when there
  /// are several devices.
  explicit Diary(const std::string& folder, const std::string& name = "");

  /// Where a file of that name lies.
  std::string file(const std::string& name) const { return folder_ + '/' + name; }
  /// The highest one that stands there behind such a beginning, as in "document-7.prn". 0 when there is none.
  size_t lastNumber(const std::string& beginning) const;

  void tell(const std::string& line);
  /// The host has done something wrong.
  void fail(const std::string& line);
  bool hasFailures();

  void record(const std::string& place, char direction, const std::string& bytes);
  /// For long documents: the file with the bytes is three times as long as they are.
  void stopRecording();

private:
  const std::string folder_;
  const std::string name_;
  const std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
  std::mutex lock_;  // guards what follows, and keeps lines whole
  std::ofstream bytes_;
  bool hasFailures_ = false;
};

}  // namespace platform
