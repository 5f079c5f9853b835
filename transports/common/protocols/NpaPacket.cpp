#include "transports/common/protocols/NpaPacket.h"

namespace kiv {

bool NpaPacket::append(const NpaPacket& part) {
  std::string_view payload = ByteReader(part).part(kHeaderSize, part.size());
  if (size() < kHeaderSize || part.size() < kHeaderSize || size() + payload.size() > kMaximumSize)
    return false;
  Data::append(reinterpret_cast<const unsigned char*>(payload.data()), payload.size());
  const size_t length = size() - 3;
  data()[1] = static_cast<unsigned char>(length >> 8);
  data()[2] = static_cast<unsigned char>(length);
  data()[3] = part.flags();
  return true;
}

size_t npaPacketSize(const ByteReader& stream, size_t at) {
  const size_t length = stream.big16(at + 1);
  return stream.byte(at) == 0xA5 && length >= 2 ? length + 3 : 0;
}

bool isNpaStream(const Data& data) {
  ByteReader stream(data);
  size_t at = 0;
  while (at < stream.size()) {
    const size_t size = npaPacketSize(stream, at);
    if (size == 0 || size > stream.size() - at) return false;
    at += size;
  }
  return at > 0;
}

}  // namespace kiv
