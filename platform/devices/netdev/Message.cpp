#include "platform/devices/netdev/Message.h"

#include "platform/computer/Bytes.h"

namespace platform {

std::string frameOf(const std::string& data) {
  return bytesOf("'VUD3' 00") + bigEndian(data.size(), 4) + data;
}

std::string ControlMessage::bytes() const {
  return "VUD3" + bigEndian(port, 4) + bigEndian(kind, 4) + bigEndian(number, 4) + bigEndian(type, 4) +
         bigEndian(data.size(), 4) + data;
}

bool ControlMessage::parse(const std::string& bytes, ControlMessage& message) {
  constexpr size_t kHead = 24;
  if (!bytes.starts_with("VUD3") || bytes.size() < kHead) return false;
  auto word = [&](size_t at) { return static_cast<uint32_t>(fromBigEndian(bytes.substr(at, 4))); };
  message = {word(4), word(8), word(12), word(16), bytes.substr(kHead)};
  return word(20) == message.data.size();
}

bool HostRegistration::parse(const std::string& data, HostRegistration& registration) {
  constexpr size_t kHead = 18;
  if (!fits("00 00 00 .. ..*14 *", data) || data.size() < kHead) return false;
  size_t flag = fromBigEndian(data.substr(0, 4));
  registration = {flag == 1, data.substr(4, 4), data.substr(8, 6), data.substr(kHead),
                  fromBigEndian(data.substr(14, 2))};
  return flag <= 1 && fromBigEndian(data.substr(16, 2)) == registration.name.size();
}

}  // namespace platform
