#include "platform/programs/cable/HidReport.h"

#include <algorithm>
#include <cstdint>
#include <map>
#include <vector>

namespace platform {

// descriptor = item*
// item       = prefix value             the prefix's lowest two bits say how long the value is: 0, 1, 2 or 4 bytes
//            | 0xFE size tag byte*size  which nobody uses
//
// "size" and "count" hold until they are said anew, and "input" adds so many fields to the report of the last id.
HidReport::HidReport(std::string_view descriptor) {
  enum Kind : uint8_t { kInput = 0x80, kSize = 0x74, kId = 0x84, kCount = 0x94, kPush = 0xA4, kPop = 0xB4 };
  constexpr uint64_t kMostBits = 8 * 0xFFFE;  // no panel comes near it
  struct Globals {
    uint32_t size = 0, count = 0, id = 0;
  };
  Globals now;
  std::vector<Globals> kept;
  std::map<uint32_t, uint64_t> bits;

  while (!descriptor.empty()) {
    const auto byte = [&](size_t i) { return static_cast<uint8_t>(descriptor[i]); };
    const uint8_t prefix = byte(0);
    constexpr size_t kSizes[] = {0, 1, 2, 4};
    const bool isLong = prefix == 0xFE && descriptor.size() > 1;
    const size_t length = 1 + (isLong ? size_t{2} + byte(1) : kSizes[prefix & 3]);
    if (descriptor.size() < length) break;
    uint32_t value = 0;
    for (size_t i = length; !isLong && --i > 0;) value = value << 8 | byte(i);
    descriptor.remove_prefix(length);
    if (isLong) continue;

    const uint8_t kind = prefix & 0xFC;
    if (kind == kSize) now.size = value;
    if (kind == kCount) now.count = value;
    if (kind == kId) now.id = value;
    if (kind == kId) hasId = true;
    if (kind == kPush) kept.push_back(now);
    if (kind == kPop && !kept.empty()) {
      now = kept.back();
      kept.pop_back();
    }
    if (kind == kInput) {
      uint64_t& all = bits[now.id];
      all = std::min(kMostBits, all + std::min(kMostBits, uint64_t{now.size} * now.count));
    }
  }
  for (const auto& [id, count] : bits) size = std::max<size_t>(size, 1 + (count + 7) / 8);
}

}  // namespace platform
