#pragma once
#include <memory>

#include "protocols/esc/EscCommand.h"

namespace kiv {

class EscCommandFactory {
public:
  /// The command that the data holds, with a copy of all its unread bytes. Never null: a frame that no class
  /// knows gives a StandardEscCommand, anything else a NullEscCommand. Any thread may ask.
  static std::unique_ptr<EscCommand> makeCommand(const Data& data);
};

}  // namespace kiv
