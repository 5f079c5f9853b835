#pragma once
#include <mutex>
#include <optional>
#include <string>

#include "platform/base/Object.h"
#include "platform/spooler/Spooler.h"

namespace platform {

/// What OpenPrinter gives: a printer, or the way to a monitor's commands, which the spooler keeps open as long as the
/// conversation lasts. Its end closes the monitor's handle, also when this process is killed.
struct OpenedPrinter : Object {
  std::string name;
  std::mutex one;                  // command at a time: guards xcv
  std::optional<SpoolerCall> xcv;  // never changes from there to not there
};

}  // namespace platform
