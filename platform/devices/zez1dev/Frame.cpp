/*
 * Turns frames and a device's status into bytes and back. A status travels as the data of a
 * kStatus frame, while its text form serves only to describe a device when it is made.
 */
#include "platform/devices/zez1dev/Frame.h"

#include <sstream>
#include <stdexcept>

#include "platform/computer/Bytes.h"
#include "platform/winsock/Network.h"

namespace platform {

// 4 bytes of 'ZEZ1', 2 of type, 1 of number, 5 zeros and 2 of size.
constexpr size_t kHead = 14;
constexpr size_t kNickname = 16;

std::string Frame::bytes() const {
  return "ZEZ1" + bigEndian(type, 2) + bigEndian(number, 1) + std::string(5, '\0') +
         bigEndian(data.size(), 2) + data;
}

bool Frame::parse(const std::string& bytes, Frame& frame) {
  if (bytes.size() < kHead) return false;
  frame = {static_cast<uint16_t>(fromBigEndian(bytes.substr(4, 2))), static_cast<uint8_t>(bytes[6]),
           bytes.substr(kHead)};
  // Building the frame again checks the mark, the zeros and the size in one go: a size of 5 before
  // 4 bytes of data does not come out the same. `frame` has been overwritten even when this is
  // false.
  return frame.bytes() == bytes;
}

Zez1Status Zez1Status::parse(const std::string& text) {
  std::istringstream words(text);
  std::string address, hardware, product;
  Zez1Status status;
  std::getline(words, address, ',');
  std::getline(words, hardware, ',');
  std::getline(words, status.nickname, ',');
  // Takes the whole rest, so a fifth field makes the product too long and is refused.
  std::getline(words, product);
  auto number = addressIn(address);
  if (!number || hardware.size() != 12 || product.size() != 8 || status.nickname.size() > kNickname)
    throw std::invalid_argument("a device looks like 127.7.0.50,0200001A2B3C,DEMO,12AB3456, not " + text);
  status.address = *number;
  status.hardware = fromPlainHex(hardware);
  status.product = fromPlainHex(product);
  return status;
}

std::string Zez1Status::bytes() const {
  std::string name = nickname;
  // Filled up with zeros, so that what follows has a fixed place.
  name.resize(kNickname);
  return Frame{Frame::kStatus, 0,
               hardware + bigEndian(address, 4) + bytesOf("00 00") + bigEndian(owner.address, 4) +
                   bigEndian(owner.port, 2) + bytesOf("00 00") + name +
                   bytesOf("EE*5 00*7 00 11 01 00 00 12 02 00 00 00 13 04") + product}
      .bytes();
}

}  // namespace platform
