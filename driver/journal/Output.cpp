#include "driver/journal/Output.h"

#include <algorithm>

namespace kiv::journal {

void Output::add(std::string_view bytes) {
  offset_ += static_cast<DWORD>(bytes.size());
  while (!bytes.empty()) {
    const size_t size = std::min(bytes.size(), kMost - waiting_.size());
    if (size == kMost) {
      write(bytes.substr(0, size));
    } else {
      waiting_ += bytes.substr(0, size);
      if (waiting_.size() == kMost) flush();
    }
    bytes.remove_prefix(size);
  }
}

void Output::flush() {
  if (!waiting_.empty()) write(waiting_);
  waiting_.clear();
}

void Output::write(std::string_view bytes) {
  if (!error_) error_ = write_(bytes.data(), static_cast<DWORD>(bytes.size()));
}

}  // namespace kiv::journal
