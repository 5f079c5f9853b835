#include "transports/vud3/hcp/HcpDiscoveryProtocol.h"

#include "protocols/bytes/ByteReader.h"
#include "protocols/bytes/ByteWriter.h"

namespace kiv {
namespace {

constexpr size_t kHeaderSize = 12;
constexpr std::string_view kService = "_host-config";

/// Reads a datagram from the front. Behind its end there is nothing but zeros.
class DnsReader {
public:
  explicit DnsReader(const Data& datagram) : bytes_(datagram) {}

  bool isAtEnd() const { return at_ >= bytes_.size(); }
  void skip(size_t count) { at_ += count; }
  WORD number() {
    at_ += 2;
    return bytes_.big16(at_ - 2);
  }
  /// False when the datagram ends before it does.
  bool text(std::string_view& text) {
    size_t length = bytes_.byte(at_);
    text = bytes_.part(at_ + 1, length);
    at_ += 1 + length;
    return at_ <= bytes_.size();
  }
  /// Answers its second part. A name may end in a pointer to an earlier one, which is not followed.
  std::string_view name() {
    std::string_view second, part;
    for (int i = 0; !isAtEnd(); ++i) {
      if (bytes_.byte(at_) >= 0xC0) {
        skip(2);
        break;
      }
      if (!text(part) || part.empty()) break;
      if (i == 1) second = part;
    }
    return second;
  }

private:
  const ByteReader bytes_;
  size_t at_ = kHeaderSize;
};

}  // namespace

int HcpDiscoveryProtocol::sendQuery() {
  Data query = buildQuery();
  passDown(query);
  return query.getStatus();
}

Data HcpDiscoveryProtocol::buildQuery() {
  constexpr WORD kServiceType = 33, kInternet = 1;
  ByteWriter query;
  query.big32(0).big16(1).zeros(6);
  for (std::string_view part : {kService, std::string_view("_udp"), std::string_view("local")})
    query.byte(static_cast<int>(part.size())).text(part);
  return query.byte(0).big16(kServiceType).big16(kInternet).data();
}

bool HcpDiscoveryProtocol::parseReply(const Data& datagram, HcpDeviceRecord& device) {
  constexpr BYTE kAnswer = 0x80;
  constexpr WORD kTexts = 16;
  ByteReader header(datagram);
  if (header.size() <= kHeaderSize || !(header.byte(2) & kAnswer)) return false;
  DnsReader reader(datagram);
  for (WORD left = header.big16(4); left > 0 && !reader.isAtEnd(); --left) {
    reader.name();
    reader.skip(4);
  }
  for (WORD left = header.big16(6); left > 0 && !reader.isAtEnd(); --left) {
    bool isService = reader.name() == kService;
    isService &= reader.number() == kTexts;
    reader.skip(6);
    size_t size = reader.number();
    if (!isService) {
      reader.skip(size);
      continue;
    }
    std::string_view text;
    for (size_t read = 0; read < size && reader.text(text); read += 1 + text.size()) device.readText(text);
    return !device.macText.empty();
  }
  return false;
}

}  // namespace kiv
