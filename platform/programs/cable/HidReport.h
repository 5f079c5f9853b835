#pragma once
#include <string_view>

namespace platform {

/// What a panel sends, as its descriptor has it.
struct HidReport {
  explicit HidReport(std::string_view descriptor);

  size_t size = 1;     // of the longest one, as programs read them: with an id in front
  bool hasId = false;  // else the device leaves that out, and programs read a 0
};

}  // namespace platform
