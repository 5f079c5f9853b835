#include "protocols/esc/EscCommandFactory.h"

#include "protocols/bytes/ByteReader.h"
#include "protocols/esc/EscCommands.h"

namespace kiv {

std::unique_ptr<EscCommand> EscCommandFactory::makeCommand(const Data& data) {
  ByteReader frame(data);
  if (frame.size() < EscCommand::kHeaderSize || !frame.beginsWith("\x1B")) {
    return std::make_unique<NullEscCommand>();
  }
  for (const EscFormat& format : kEscFormats) {
    if (frame.beginsWith(format.prefix())) return std::make_unique<FixedEscCommand>(format, data);
  }
  return std::make_unique<StandardEscCommand>(data);
}

}  // namespace kiv
