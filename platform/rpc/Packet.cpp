/*
 * Turns the bytes of remote procedure call packets into structures and back, and joins the pieces
 * of long messages. Reading goes through Rows, which learns the sender's byte order from the
 * second row of the header and applies it to the numbers behind it; whatever is wrong on the way
 * only spoils the Rows, and readHeader and readPacket ask for that at the end. Writing goes
 * through packetOf, in this machine's own representation. Gathering takes the pieces in the order
 * of their arrival and hands the message over after the last one.
 */
#include "platform/rpc/Packet.h"

#include <algorithm>
#include <array>

namespace platform::rpc {
namespace {

constexpr BYTE kVersion = 5;
constexpr BYTE kFirst = 0x01, kLast = 0x02, kHasObject = 0x80;
constexpr size_t kBeforeData = kHeaderSize + 8;
constexpr WORD kEverybodyTakes = 1432;

/// The rows of a packet, in its sender's order of bytes. What is missing reads as zeros, and spoils it.
class Rows {
public:
  explicit Rows(std::string& packet) : reader_(packet.data(), packet.size()) {}

  std::array<BYTE, 4> bytes() {
    std::array<BYTE, 4> row{};
    if (const BYTE* place = reader_.space(row.size())) std::copy_n(place, row.size(), row.begin());
    return row;
  }
  // Must run before the other numbers are read, since it sets the order for them. Its own first
  // byte lands in the lowest eight bits, the ones that are tested: 10 means little-endian, 00
  // big-endian.
  ULONG representation() {
    ULONG found = reader_.number();
    isBig_ = isBigEndian(found);
    return found;
  }
  ULONG number() { return isBig_ ? __builtin_bswap32(reader_.number()) : reader_.number(); }
  std::array<WORD, 2> halves() {
    auto row = bytes();
    return {half(&row[0]), half(&row[2])};
  }
  /// Of two bytes that have been read.
  WORD half(const BYTE* two) const { return static_cast<WORD>(two[isBig_] | two[!isBig_] << 8); }

  RPC_SYNTAX_IDENTIFIER syntax() {
    GUID id{number(), 0, 0, {}};
    auto [second, third] = halves();
    id.Data2 = second;
    id.Data3 = third;
    // The last eight bytes of a GUID are single bytes, so they are copied without a swap.
    for (BYTE* part : {id.Data4, id.Data4 + 4}) std::ranges::copy(bytes(), part);
    ULONG version = number();
    return {id, {static_cast<USHORT>(version), static_cast<USHORT>(version >> 16)}};
  }
  std::string text() {
    ULONG row = reader_.next();
    // The length counts the closing zero: it is 6 for "41475", so eight bytes are taken and five
    // become the string. A length of 0 gives an empty one.
    size_t size = half(reinterpret_cast<const BYTE*>(&row));
    auto* place = reinterpret_cast<const char*>(reader_.space(sizeof(WORD) + size));
    return place && size ? std::string(place + sizeof(WORD), size - 1) : "";
  }

  void spoil() { reader_.spoil(); }
  bool isSpoilt() const { return reader_.isSpoilt(); }

private:
  ndr::Reader reader_;
  bool isBig_ = false;
};

Header headerIn(Rows& rows) {
  auto [major, minor, type, flags] = rows.bytes();
  ULONG representation = rows.representation();
  auto [size, credentials] = rows.halves();
  bool hasByteOrder = (representation & 0xE0) == 0;
  // The representation may begin with 0x or 1x; 20 has a bit of E0 and is refused. The size is
  // only held against the limits here, and readPacket compares it with the bytes.
  if (major != kVersion || minor > 1 || !hasByteOrder || size < kHeaderSize || size > kLongestPacket ||
      credentials)
    rows.spoil();
  return {static_cast<Type>(type), flags, representation, size, rows.number()};
}

Offer offerIn(Rows& rows) {
  auto row = rows.bytes();
  Offer offer{rows.half(&row[0]), rows.syntax(), false};
  if (row[2] == 0) rows.spoil();
  for (int left = row[2]; left > 0 && !rows.isSpoilt(); --left)
    offer.speaksNdr |= rows.syntax() == NDR_TRANSFER_SYNTAX;
  return offer;
}

Bind bindIn(Rows& rows) {
  auto [sends, takes] = rows.halves();
  rows.number();  // connections of one group have nothing in common here
  Bind bind{sends, takes, {}};
  for (int left = rows.bytes()[0]; left > 0 && !rows.isSpoilt(); --left) bind.offers.push_back(offerIn(rows));
  return bind;
}

BindAnswer bindAnswerIn(Rows& rows) {
  auto [sends, takes] = rows.halves();
  BindAnswer answer{sends, takes, rows.number(), rows.text(), {}};
  for (int left = rows.bytes()[0]; left > 0 && !rows.isSpoilt(); --left) {
    auto [result, reason] = rows.halves();
    // Result 2 with reason 1 becomes 0x10002, kNoInterface. A result of 0 is an acceptance
    // whatever the reason says.
    answer.verdicts.push_back(static_cast<Verdict>(result ? result | ULONG{reason} << 16 : 0));
    rows.syntax();
  }
  return answer;
}

Message messageIn(Rows& rows, const Header& header, const std::string& packet) {
  rows.number();
  auto [context, operation] = rows.halves();
  // Data begin at byte 24, or at 40 in a request that names an object, which is skipped. The check
  // below also keeps substr from throwing when start lies behind the end.
  size_t start =
      kBeforeData + (header.type == Type::kRequest && header.flags & kHasObject ? sizeof(GUID) : 0);
  if (start > packet.size()) rows.spoil();
  return {context, operation, rows.isSpoilt() ? "" : packet.substr(start)};
}

Fault faultIn(Rows& rows) {
  rows.number();
  return {rows.halves()[0], rows.number()};
}

constexpr ULONG halves(size_t first, size_t second) {
  return static_cast<ULONG>(first | second << 16);
}

void addSyntax(ndr::Writer& rows, const RPC_SYNTAX_IDENTIFIER& syntax) {
  if (BYTE* place = rows.space(sizeof syntax)) std::memcpy(place, &syntax, sizeof syntax);
}

/// `body` writes the rows behind the header; the data follow as they are.
template <class Body>
std::string packetOf(Type type, BYTE flags, ULONG call, Body body, std::string_view data = {}) {
  // The body runs twice, first to measure and then to write, so it must produce the same rows both
  // times and change nothing outside.
  ndr::Writer counter;
  body(counter);
  std::string packet(kHeaderSize + counter.size(), '\0');
  ndr::Writer rows(packet.data());
  rows.number(halves(kVersion, static_cast<BYTE>(type) | flags << 8));
  rows.number(NDR_LOCAL_DATA_REPRESENTATION);
  rows.number(halves(packet.size() + data.size(), 0));
  rows.number(call);
  body(rows);
  return packet.append(data);
}

}  // namespace

std::optional<Header> readHeader(std::string bytes) {
  Rows rows(bytes);
  Header header = headerIn(rows);
  return rows.isSpoilt() ? std::nullopt : std::optional(header);
}

std::optional<Packet> readPacket(std::string bytes) {
  Rows rows(bytes);
  Packet packet{headerIn(rows), {}};
  switch (packet.header.type) {
    case Type::kBind:
    case Type::kAlter:
      packet.body = bindIn(rows);
      break;
    case Type::kBindAnswer:
    case Type::kAlterAnswer:
      packet.body = bindAnswerIn(rows);
      break;
    case Type::kRequest:
    case Type::kResponse:
      packet.body = messageIn(rows, packet.header, bytes);
      break;
    case Type::kFault:
      packet.body = faultIn(rows);
      break;
    case Type::kCancel:
    case Type::kOrphaned:
      break;
    default:
      rows.spoil();
  }
  if (rows.isSpoilt() || packet.header.size != bytes.size()) return std::nullopt;
  return packet;
}

std::string writeBind(ULONG call, const RPC_SYNTAX_IDENTIFIER& interface) {
  return packetOf(Type::kBind, kFirst | kLast, call, [&](ndr::Writer& rows) {
    constexpr ULONG kNewGroup = 0, kOne = 1;
    for (ULONG row : {halves(kLongestPacket, kLongestPacket), kNewGroup, kOne, halves(0, kOne)})
      rows.number(row);
    addSyntax(rows, interface);
    addSyntax(rows, NDR_TRANSFER_SYNTAX);
  });
}

std::string writeBindAnswer(Type type, ULONG call, const BindAnswer& answer) {
  return packetOf(type, kFirst | kLast, call, [&](ndr::Writer& rows) {
    rows.number(halves(answer.sends, answer.takes));
    rows.number(answer.group);
    size_t size = answer.port.empty() ? 0 : answer.port.size() + 1;
    if (BYTE* place = rows.space(sizeof(WORD) + size)) {
      // Only the low byte of the length is written, so a port with its zero must stay below 256
      // bytes. The closing zero is there already, as packetOf fills the packet with zeros.
      place[0] = static_cast<BYTE>(size);
      std::ranges::copy(answer.port, place + sizeof(WORD));
    }
    rows.number(static_cast<ULONG>(answer.verdicts.size()));
    for (Verdict verdict : answer.verdicts) {
      rows.number(static_cast<ULONG>(verdict));
      addSyntax(rows, verdict == Verdict::kAccepted ? NDR_TRANSFER_SYNTAX : RPC_SYNTAX_IDENTIFIER{});
    }
  });
}

// A limit of 2048 leaves 2048 - 24 = 2024 bytes for data in each packet, so 2048 bytes travel as
// 2024 and 24. An empty message still makes one packet, flagged as first and last. The packets
// come back joined in one string.
std::string writeMessage(Type type, ULONG call, const Message& message, WORD takes) {
  // No number is cut in two.
  const size_t room = (std::clamp(takes, kEverybodyTakes, kLongestPacket) - kBeforeData) / 8 * 8;
  std::string packets;
  std::string_view rest = message.data;
  do {
    auto flags = static_cast<BYTE>((packets.empty() ? kFirst : 0) | (rest.size() <= room ? kLast : 0));
    auto body = [&](ndr::Writer& rows) {
      rows.number(static_cast<ULONG>(rest.size()));
      rows.number(halves(message.context, message.operation));
    };
    packets += packetOf(type, flags, call, body, rest.substr(0, room));
    rest.remove_prefix(std::min(room, rest.size()));
  } while (!rest.empty());
  return packets;
}

std::string writeFault(ULONG call, const Fault& fault) {
  return packetOf(Type::kFault, kFirst | kLast, call, [&](ndr::Writer& rows) {
    for (ULONG row : {0u, halves(fault.context, 0), fault.status, 0u}) rows.number(row);
  });
}

// On false the gathered message is as it was. A later piece must repeat the call number and the
// representation of the one before; its context and operation are ignored, as those of the first
// piece stand.
bool Gathering::add(const Header& header, Message piece) {
  if (header.flags & kFirst) {
    if (message_) return false;
    message_ = std::move(piece);
  } else {
    bool goesOn = message_ && header.call == last_.call && header.representation == last_.representation;
    if (!goesOn || message_->data.size() + piece.data.size() > kLongestCall) return false;
    message_->data += piece.data;
  }
  last_ = header;
  return true;
}

// The exchange empties message_, so that add accepts the next first piece; a second take finds
// nothing.
std::optional<Message> Gathering::take() {
  return last_.flags & kLast ? std::exchange(message_, std::nullopt) : std::nullopt;
}

}  // namespace platform::rpc
