#pragma once
#include "framework/base/Data.h"
#include "framework/base/StringBuilder.h"

namespace kiv {

/// Whether these bytes are worth a place in the log: a command, not print data.
inline bool isNpaText(const Data& data) {
  return data.size() > 0 && data.size() < 64 && data.data()[0] == 0xA5;
}

/// "a5 00 03 " with a blank behind each byte.
inline std::string toSpacedHex(const Data& data) {
  return toHexString(data.data(), static_cast<int>(data.size()), true);
}

}  // namespace kiv
