#include "platform/devices/functions/Diary.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include "platform/computer/Bytes.h"

namespace platform {

Diary::Diary(const std::string& folder, const std::string& name) : folder_(folder), name_(name) {
  std::filesystem::create_directories(folder);
  bytes_.open(file("bytes.txt"));
  if (!bytes_) throw std::runtime_error(file("bytes.txt") + " cannot be written");
}

size_t Diary::lastNumber(const std::string& beginning) const {
  size_t last = 0;
  for (const auto& entry : std::filesystem::directory_iterator(folder_))
    if (const std::string name = entry.path().filename(); name.starts_with(beginning))
      last = std::max<size_t>(last, std::strtoul(name.c_str() + beginning.size(), nullptr, 10));
  return last;
}

void Diary::tell(const std::string& line) {
  std::scoped_lock lock(lock_);
  puts((name_ + line).c_str());
  fflush(stdout);
}

void Diary::fail(const std::string& line) {
  tell("FAILURE " + line);
  std::scoped_lock lock(lock_);
  hasFailures_ = true;
}

bool Diary::hasFailures() {
  std::scoped_lock lock(lock_);
  return hasFailures_;
}

void Diary::record(const std::string& place, char direction, const std::string& bytes) {
  std::chrono::duration<double> time = std::chrono::steady_clock::now() - start_;
  char seconds[32];
  snprintf(seconds, sizeof seconds, "%.6f ", time.count());
  std::scoped_lock lock(lock_);
  if (bytes_.is_open()) bytes_ << seconds << place << ' ' << direction << ' ' << hex(bytes) << std::endl;
}

void Diary::stopRecording() {
  std::scoped_lock lock(lock_);
  bytes_.close();
}

}  // namespace platform
