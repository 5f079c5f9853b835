#pragma once
// The packets of remote procedure calls on a connection. Each row has four bytes:
//
//   +--------+--------+--------+--------+
//   |   05   |   00   |  type  | flags  |   flags: 01 first piece of a call, 02 last, 80 names an object
//   +--------+--------+--------+--------+
//   |          representation           |   begins with 1x: all numbers are little-endian; 0x: big-endian
//   +-----------------+-----------------+
//   |      size       |   credentials   |   size of the whole packet, 16 to 5840; credentials: their size, always 0
//   +-----------------+-----------------+
//   |               call                |   the answer repeats it
//   +-----------------------------------+
//
//   bind, alter    sends:2 takes:2  group:4  count:1 0:3  { context:2 count:1 0:1  interface  { syntax } }
//   their answer   sends:2 takes:2  group:4  size:2 "41475" 00, filled up to 4  count:1 0:3  { verdict:4 syntax }
//   request        hint:4  context:2 operation:2  [ object:16 ]  data
//   response       hint:4  context:2 0:2  data
//   fault          hint:4  context:2 0:2  status:4  0:4
//
//   interface, syntax = GUID:16 version:4        the major version is the low half
//
// A client binds once: it offers interfaces under numbers of its choice, the contexts, and says how long the packets
// are that it sends and takes. "alter" offers more. A call that is longer than a packet comes in pieces; the hint
// claims how much is still to come, and is not believed.

#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/base/Inner.h"
#include "platform/include/rpc.h"

namespace platform::rpc {

constexpr size_t kHeaderSize = 16;
constexpr WORD kLongestPacket = 5840;
constexpr size_t kLongestCall = 64 << 10;

enum class Type : BYTE {
  kRequest = 0,
  kResponse = 2,
  kFault = 3,
  kBind = 11,
  kBindAnswer = 12,
  kAlter = 14,
  kAlterAnswer = 15,
  kCancel = 18,    // the client asks the operation to hurry
  kOrphaned = 19,  // it will not send the rest of its request
};

struct Header {
  Type type;
  BYTE flags;
  ULONG representation;
  WORD size;
  ULONG call;
};

constexpr bool isBigEndian(ULONG representation) {
  return (representation & 0xF0) == 0;
}

struct Offer {
  WORD context;
  RPC_SYNTAX_IDENTIFIER interface;
  bool speaksNdr;
};

struct Bind {
  WORD sends, takes;
  std::vector<Offer> offers;
};

/// The low half says no, the high half why.
enum class Verdict : ULONG { kAccepted = 0, kNoInterface = 0x10002, kNoSyntax = 0x20002, kTooMany = 0x30002 };

struct BindAnswer {
  WORD sends, takes;
  ULONG group;
  std::string port;
  std::vector<Verdict> verdicts;
};

/// A request or a response, or a piece of one.
struct Message {
  WORD context;
  WORD operation;
  std::string data;
};

struct Fault {
  static constexpr ULONG kNoOperation = 0x1C010002, kNoInterface = 0x1C010003;

  WORD context;
  ULONG status;
};

struct Packet {
  Header header;
  std::variant<std::monostate, Bind, BindAnswer, Message, Fault> body;
};

// Reading takes anything, and answers nothing for what is not drawn above.

/// From the first 16 bytes.
PLATFORM_INNER std::optional<Header> readHeader(std::string bytes);
PLATFORM_INNER std::optional<Packet> readPacket(std::string bytes);

/// Offers one interface as context 0.
std::string writeBind(ULONG call, const RPC_SYNTAX_IDENTIFIER& interface);
std::string writeBindAnswer(Type type, ULONG call, const BindAnswer& answer);
/// In as many packets as somebody needs who takes so many bytes in one.
std::string writeMessage(Type type, ULONG call, const Message& message, WORD takes);
std::string writeFault(ULONG call, const Fault& fault);

/// Puts the pieces of a message together.
class Gathering {
public:
  /// False for a piece that is out of its turn, or makes the message too long.
  bool add(const Header& header, Message piece);
  /// The message, once its last piece is there; the next one may begin then.
  std::optional<Message> take();

private:
  std::optional<Message> message_;
  Header last_{};
};

}  // namespace platform::rpc
