#pragma once
#include <string>

#include "framework/base/Data.h"

namespace kiv {

/// What a scanner sent behind the 8 bytes of a data stream header; a copy of the data when it has none:
///
///   0     AA, BB, CC, DD, EE or FF
///   4..7  length of what follows, high byte first
Data unwrapObjectStoreData(const Data& data);

/// The unread bytes as they are, zeros included.
std::string dataToString(const Data& data);

}  // namespace kiv
