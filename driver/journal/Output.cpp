#include "driver/journal/Output.h"

#include <algorithm>

namespace kiv::journal {

void Output::add(std::string_view bytes) {
  offset_ += static_cast<DWORD>(bytes.size());
  while (!bytes.empty()) {
    const size_t size = std::min(bytes.size(), kMost - waiting_.size());
    waiting_ += bytes.substr(0, size);
    bytes.remove_prefix(size);
    if (waiting_.size() == kMost) flush();
  }
}

void Output::flush() {
  if (!error_ && !waiting_.empty()) error_ = write_(waiting_.data(), static_cast<DWORD>(waiting_.size()));
  waiting_.clear();
}

}  // namespace kiv::journal
