#include "platform/devices/functions/Document.h"

#include <filesystem>
#include <utility>

#include "platform/computer/Bytes.h"

namespace platform {

Document::Document(const std::string& file) : file_(file), stream_(file, std::ios::binary), pages_(file) {}

void Document::add(const std::string& bytes) {
  const size_t end = bytes.find_last_not_of('\0') + 1;
  if (end > 0) {
    write(std::string(std::exchange(zeros_, 0), '\0'));
    write(bytes.substr(0, end));
  }
  zeros_ += bytes.size() - end;
}

bool Document::end(bool isPushedOut) {
  write(std::string(isPushedOut ? zeros_ % kBlock : zeros_, '\0'));
  zeros_ = 0;
  const bool arePagesThere = pages_.end(), isWhole = stream_ && arePagesThere;
  std::error_code ignored;
  if (!isWhole) std::filesystem::remove(file_, ignored);
  return isWhole;
}

void Document::write(const std::string& bytes) {
  stream_ << bytes << std::flush;
  pages_.add(bytes);
  size_ += bytes.size();
  end_ = (end_ + bytes.substr(bytes.size() - std::min<size_t>(bytes.size(), 8)));
  end_.erase(0, end_.size() - std::min<size_t>(end_.size(), 8));
}

bool Document::isComplete() const {
  static const std::string kEnd = bytesOf("1B 2A 82 00 00 00 00 AC");
  return end_ == kEnd && !zeros_;
}

}  // namespace platform
