#pragma once
#include <string_view>

#include "framework/base/Data.h"

namespace kiv {

/// Two digits a byte. What is no digit counts as 0, as does the missing second one of an odd length.
Data hexToBytes(std::string_view text);
/// A number of 32 bits: its last eight digits.
DWORD hexToNumber(std::string_view text);
/// Whether it has so many digits and nothing else.
bool isHexText(std::string_view text, size_t digits);

/// Devices send their hardware address the way a token ring does, the last bit of each byte first. The same
/// function turns it round and back: 02 00 00 1A 2B 3C is 40 00 00 58 D4 3C on the wire.
Data reverseMacBits(Data address);

}  // namespace kiv
