#pragma once
// The language of the scanner's bidirectional channel. Both sides speak in frames of 8 header bytes and the
// parameters that the header announces:
//
//   0     1B
//   1..7  two or three letters (or a letter and a code), then values or the length of the parameters
//   8..   the parameters; only some commands have them, and nobody here looks into them
//
// Whoever cuts a received stream into frames hands the first 8 bytes from a 1B on to EscCommandFactory: the
// frame is 8 + parameterLength() bytes long, or none begins there when the answer is a NullEscCommand.

#include <string>

#include "protocols/bytes/CommandData.h"

namespace kiv {

class EscCommand : public CommandData {
public:
  static constexpr int kHeaderSize = 8;

  using CommandData::CommandData;

  /// Whether the data begins with a frame of this class.
  virtual bool isA(const Data& data) const = 0;
  virtual std::string getName() const = 0;
  /// Same class and same bytes.
  virtual bool isSameCommand(const EscCommand& other) const;
  /// Whether the other command is of the class that answers this one.
  virtual bool isReplyCommand(const EscCommand&) const { return false; }
  virtual int parameterLength() const { return 0; }
  virtual int headerSize() const { return kHeaderSize; }
  /// Puts a frame together from pieces: takes the bytes that it still lacks and notes their number as the
  /// source's attribute; the caller consumes them. False when nothing is lacking, or when this class does not
  /// gather parameters.
  virtual bool addData(Data&) { return false; }

protected:
  bool fillFrame(Data& source);
};

/// What is no frame at all.
class NullEscCommand : public EscCommand {
public:
  bool isA(const Data&) const override { return false; }
  std::string getName() const override { return "NullEscCommand"; }
  int headerSize() const override { return 0; }
  virtual bool isNullCommand(const EscCommand& command) const { return command.getName() == getName(); }
};

/// Any frame that has no class of its own. Its length stands in bytes 4 and 5; bit 7 of byte 6 asks for a
/// reply, which repeats bytes 1 to 3.
class StandardEscCommand : public EscCommand {
public:
  /// Throws Win32Exception (87) when the data holds no frame.
  explicit StandardEscCommand(const Data& data);

  bool isA(const Data& data) const override;
  std::string getName() const override { return "StandardEscCommand"; }
  bool isReply(const Data& received) const override;
  bool expectsReply() const override;
  bool isReplyCommand(const EscCommand& other) const override;
  int parameterLength() const override;

private:
  std::string command_;
};

}  // namespace kiv
