#pragma once
#include <string_view>

#include "framework/base/Data.h"

namespace kiv {

/// Builds a message for a device, one field after the other: ByteWriter().text("HCP1").big16(1).data().
class ByteWriter {
public:
  /// High byte first.
  ByteWriter& big16(WORD value) { return byte(value >> 8).byte(value); }
  ByteWriter& big32(DWORD value) {
    return big16(static_cast<WORD>(value >> 16)).big16(static_cast<WORD>(value));
  }
  ByteWriter& byte(int value) {
    const unsigned char low = static_cast<unsigned char>(value);
    data_.append(&low, 1);
    return *this;
  }
  ByteWriter& zeros(size_t count) { return bytes(Data(count, 0)); }
  ByteWriter& text(std::string_view characters) { return bytes(Data(characters.data(), characters.size())); }
  ByteWriter& bytes(const Data& bytes) {
    data_.append(bytes);
    return *this;
  }
  const Data& data() const { return data_; }

private:
  Data data_;
};

}  // namespace kiv
