#include "protocols/npa/NpaCommand.h"

#include "protocols/bytes/ByteReader.h"

namespace kiv {
namespace {

constexpr unsigned char kStart = 0xA5;
constexpr unsigned char kContinued = 0x20;
constexpr unsigned char kRejected = 0x80;
constexpr unsigned char kVendor = 0xE0;
constexpr unsigned char kReadCache = 0x81;
constexpr unsigned char kAlert = 0xF0;

}  // namespace

bool NpaCommand::isResponse(const Data& reply) const {
  ByteReader sent(packet_), received(reply);
  if (!isNpa() || sent.size() < kMinimumSize || received.size() < kMinimumSize || received.byte(0) != kStart)
    return false;
  auto agreeAt = [&](size_t at) {
    return sent.size() <= at || received.size() <= at || sent.byte(at) == received.byte(at);
  };
  if (!agreeAt(4) || !agreeAt(5)) return false;
  if (sent.byte(4) != kVendor) return true;
  if (!agreeAt(6)) return false;
  return sent.byte(5) != kReadCache || agreeAt(7) || received.byte(7) == 0xF0;
}

bool NpaCommand::isNpa() const {
  return ByteReader(packet_).byte(0) == kStart;
}

bool NpaCommand::isContinued() const {
  return hasFlag(kContinued);
}

bool NpaCommand::isRejected() const {
  return hasFlag(kRejected);
}

bool NpaCommand::isLengthValid() const {
  return isNpa() && size() >= 3 && size() == ByteReader(packet_).big16(1) + 3u;
}

bool NpaCommand::isAlert() const {
  return isNpa() && size() > 7 && ByteReader(packet_).byte(4) >= kAlert;
}

bool NpaCommand::isComplete() const {
  return size() >= kMinimumSize && isLengthValid() && !isContinued();
}

bool NpaCommand::hasFlag(unsigned char flag) const {
  return isNpa() && size() >= kMinimumSize && (ByteReader(packet_).byte(3) & flag);
}

void NpaCommand::setNumber(size_t at, int number) {
  packet_.data()[at] = static_cast<unsigned char>(number >> 8);
  packet_.data()[at + 1] = static_cast<unsigned char>(number);
}

}  // namespace kiv
