#include "transports/zez1/connections/Zez1Frame.h"

#include "protocols/bytes/ByteReader.h"
#include "protocols/bytes/ByteWriter.h"
#include "transports/ip/NetworkPrinter.h"

namespace kiv {
namespace {

constexpr size_t kHeadSize = 14, kStatusSize = 50, kNicknameSize = 16;

Data toData(std::string_view bytes) {
  return Data(bytes.data(), bytes.size());
}

}  // namespace

Data makeZez1Frame(Zez1FrameType type, BYTE number, const Data& content) {
  ByteWriter frame;
  frame.text("ZEZ1").big16(type).byte(number).zeros(5);
  return frame.big16(static_cast<WORD>(content.size())).bytes(content).data();
}

Data makeZez1Configuration(const Data& macAddress, DWORD address, const std::string& nickname) {
  const std::string name = nickname.substr(0, kNicknameSize - 1);
  return makeZez1Frame(
      kZez1Configure, 0,
      ByteWriter().bytes(macAddress).big32(address).text(name).zeros(kNicknameSize - name.size()).data());
}

std::optional<Zez1Frame> readZez1Frame(const Data& datagram) {
  const ByteReader bytes(datagram);
  const WORD type = bytes.big16(4);
  if (bytes.size() < (type == kZez1Status ? kStatusSize : kHeadSize)) return std::nullopt;
  return Zez1Frame{type, bytes.byte(6), bytes.byte(7), toData(bytes.part(kHeadSize, bytes.size()))};
}

std::optional<Zez1Status> readZez1Status(const Data& datagram) {
  const ByteReader bytes(datagram);
  if (bytes.size() < kStatusSize || bytes.big16(4) != kZez1Status) return std::nullopt;
  const std::string_view nickname = bytes.part(34, kNicknameSize);
  return Zez1Status{toData(bytes.part(14, 6)),
                    bytes.big32(20),
                    bytes.big32(26),
                    bytes.big16(30),
                    std::string(nickname.substr(0, nickname.find('\0'))),
                    wrapPrinterCache(toData(bytes.part(kStatusSize, bytes.size())))};
}

}  // namespace kiv
