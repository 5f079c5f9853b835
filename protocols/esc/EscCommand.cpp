#include "protocols/esc/EscCommand.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "protocols/bytes/ByteReader.h"

namespace kiv {

bool EscCommand::isSameCommand(const EscCommand& other) const {
  return getName() == other.getName() && equals(other);
}

bool EscCommand::fillFrame(Data& source) {
  int missing = headerSize() + parameterLength() - static_cast<int>(size());
  if (missing <= 0) return false;
  size_t taken = std::min<size_t>(missing, source.size());
  append(source.data(), taken);
  source.setAttribute(static_cast<int>(taken));
  source.setStatus(ERROR_SUCCESS);
  return true;
}

StandardEscCommand::StandardEscCommand(const Data& data)
    : EscCommand(data), command_(ByteReader(data).part(1, 3)) {
  if (!isA(data)) {
    throw Win32Exception("StandardEscCommand(const Data&): command is not a EscCommand",
                         ERROR_INVALID_PARAMETER, SourcePlace::here());
  }
}

bool StandardEscCommand::isA(const Data& data) const {
  ByteReader frame(data);
  return frame.size() >= kHeaderSize && frame.beginsWith("\x1B");
}

bool StandardEscCommand::isReply(const Data& received) const {
  return isA(received) && ByteReader(received).part(1, 3) == command_;
}

bool StandardEscCommand::expectsReply() const {
  return ByteReader(*this).byte(6) & 0x80;
}

bool StandardEscCommand::isReplyCommand(const EscCommand& other) const {
  return other.getName() == getName() && isReply(other);
}

int StandardEscCommand::parameterLength() const {
  return size() < kHeaderSize ? 0 : ByteReader(*this).little16(4);
}

}  // namespace kiv
