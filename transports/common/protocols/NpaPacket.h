#pragma once
// Printers send NPA packets as a stream of bytes, in which one packet follows the other; the picture of one
// stands in protocols/npa/NpaCommand.h.

#include "protocols/bytes/ByteReader.h"

namespace kiv {

/// One whole packet.
class NpaPacket : public Data {
public:
  /// The last byte that a length field can speak of.
  static constexpr size_t kMaximumSize = 0xFFFF + 3;
  static constexpr size_t kHeaderSize = 5;

  using Data::Data;
  explicit NpaPacket(const Data& packet) : Data(packet) {}

  WORD length() const { return ByteReader(*this).big16(1); }
  BYTE command() const { return ByteReader(*this).byte(4); }
  /// The sender waits for an answer.
  bool expectsReply() const { return flags() & 0x10; }
  /// Further packets of the same message follow.
  bool isContinued() const { return flags() & 0x20; }
  /// An alert or a notice, which nobody asked for.
  bool isNotification() const { return isNotification(command()); }
  static bool isNotification(BYTE command) { return command == 0xF0 || command == 0xFF; }

  using Data::append;
  /// Adds the next packet of the same message: this one then has the payload of both, and its flags. False,
  /// and nothing happens, when the message would become longer than a packet can be.
  bool append(const NpaPacket& part);

private:
  BYTE flags() const { return ByteReader(*this).byte(3); }
};

/// How long the packet is, going by its head, that begins at this place; 0 when none does.
size_t npaPacketSize(const ByteReader& stream, size_t at = 0);

/// Whether the data is one or more whole packets, and nothing else.
bool isNpaStream(const Data& data);

}  // namespace kiv
