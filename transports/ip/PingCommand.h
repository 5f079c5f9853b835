#pragma once
#include <windows.h>

namespace kiv {

/// Asks the system's own program whether an address answers.
class PingCommand {
public:
  /// Takes three seconds when it does not. Never raises anything: what cannot be asked does not answer.
  bool run(DWORD address) const;
};

}  // namespace kiv
