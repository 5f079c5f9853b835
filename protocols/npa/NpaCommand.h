#pragma once
// The packets that host and printer exchange on the bidirectional channel. Numbers have their high byte
// first.
//
//   0     A5
//   1..2  how many bytes follow here: the packet's size less 3
//   3     flags: 10 the sender wants an answer; 20 more packets of the message follow; 80 the printer refuses
//   4     the command; E0 for a vendor's, which byte 5 names; F0 and above for an alert, which nobody asked for
//   5..   sub-command and parameters

#include "framework/base/Data.h"

namespace kiv {

/// One packet, to be sent or just received.
class NpaCommand {
public:
  static constexpr size_t kMinimumSize = 5;

  NpaCommand(const unsigned char* packet, size_t size) : packet_(packet, size) {}
  explicit NpaCommand(const Data& packet) : packet_(packet) {}
  virtual ~NpaCommand() = default;
  /// Whether the reply answers this command. Printers leave the end of an answer out, so only those bytes of
  /// a command count that both have.
  virtual bool isResponse(const Data& reply) const;

  /// For sending, or for changing the packet in place.
  Data& data() { return packet_; }
  const Data& data() const { return packet_; }
  size_t size() const { return packet_.size(); }

  bool isNpa() const;
  bool isContinued() const;
  bool isRejected() const;
  bool isLengthValid() const;
  bool isAlert() const;
  /// A whole message in one packet, as a client may send it.
  bool isComplete() const;

protected:
  /// Puts a 16-bit number into the packet, which must have room for it there.
  void setNumber(size_t at, int number);

private:
  bool hasFlag(unsigned char flag) const;

  Data packet_;
};

}  // namespace kiv
