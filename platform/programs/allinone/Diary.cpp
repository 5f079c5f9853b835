/*
 * Prints events for people and writes transfers to bytes.txt for tests. One lock serves both and
 * the mark for failures, so several threads may call in.
 */
#include "platform/programs/allinone/Diary.h"

#include <cstdio>
#include <filesystem>
#include <stdexcept>

#include "platform/programs/allinone/Bytes.h"

namespace platform {

Diary::Diary(const std::string& folder) : folder_(folder) {
  std::filesystem::create_directories(folder);
  bytes_.open(file("bytes.txt"));
  if (!bytes_) throw std::runtime_error(file("bytes.txt") + " cannot be written");
}

void Diary::tell(const std::string& line) {
  std::scoped_lock lock(lock_);
  puts(line.c_str());
  fflush(stdout);
}

void Diary::fail(const std::string& line) {
  tell("FAILURE " + line);
  // Taken only after tell has let go of it: a std::mutex that its own thread locks twice would
  // hang.
  std::scoped_lock lock(lock_);
  hasFailures_ = true;
}

bool Diary::hasFailures() {
  std::scoped_lock lock(lock_);
  return hasFailures_;
}

void Diary::record(UsbPipeName pipe, char direction, const std::string& bytes) {
  // In the order of Function, as the interface's number is the index.
  constexpr const char* kNames[] = {"printer", "scanner", "panel"};
  std::chrono::duration<double> time = std::chrono::steady_clock::now() - start_;
  char head[64];
  snprintf(head, sizeof head, "%.6f %s %zu %c ", time.count(), kNames[pipe.interface], pipe.pipe, direction);
  std::scoped_lock lock(lock_);
  bytes_ << head << hex(bytes) << std::endl;
}

}  // namespace platform
