#include "protocols/esc/EscCommands.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "protocols/bytes/ByteReader.h"

namespace kiv {

FixedEscCommand::FixedEscCommand(const EscFormat& format)
    : EscCommand(format.header.data(), format.header.size()), format_(format) {}

FixedEscCommand::FixedEscCommand(const EscFormat& format, const Data& data)
    : EscCommand(data), format_(format) {
  if (!isA(data)) {
    throw Win32Exception(getName() + "(const Data&): data does not contain a " + getName() + ".",
                         ERROR_INVALID_PARAMETER, getName(), __LINE__);
  }
}

bool FixedEscCommand::isA(const Data& data) const {
  ByteReader frame(data);
  return frame.size() >= kHeaderSize && frame.beginsWith(format_.prefix());
}

bool FixedEscCommand::isReply(const Data& received) const {
  return expectsReply() && ByteReader(received).beginsWith(format_.reply);
}

bool FixedEscCommand::isReplyCommand(const EscCommand& other) const {
  return std::any_of(std::begin(kEscFormats), std::end(kEscFormats), [&](const EscFormat& format) {
    return format_.reply.starts_with(format.prefix()) && other.getName() == format.name;
  });
}

int FixedEscCommand::parameterLength() const {
  return format_.lengthAt == 0 || size() < kHeaderSize ? 0 : ByteReader(*this).little16(format_.lengthAt);
}

}  // namespace kiv
