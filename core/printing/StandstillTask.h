#pragma once
#include "core/device/BidiTask.h"
#include "core/printing/Printer.h"
#include "protocols/npa/NpaCommands.h"

namespace kiv {

/// What a command to a Cpd printer comes back with that the printer has not even taken.
constexpr bool isNotTaken(int code) {
  return code == ERROR_IO_PENDING || code == ERROR_INSUFFICIENT_BUFFER;
}

/// Finds out whether a Cpd printer stands still, as without paper or with an open cover. Then it takes no command, or
/// answers none (1460). In all other cases the result is 0.
class StandstillTask : public Task {
public:
  StandstillTask(Printer& printer, Connectable& connection) : printer_(printer), connection_(connection) {}
  int doExecute() override {
    GetCacheCommand question;
    Data reply;
    const int code = BidiTask(printer_, connection_, question.data(), reply).doExecute();
    return isNotTaken(code) || code == ERROR_TIMEOUT ? code : ERROR_SUCCESS;
  }

private:
  Printer& printer_;
  Connectable& connection_;
};

}  // namespace kiv
