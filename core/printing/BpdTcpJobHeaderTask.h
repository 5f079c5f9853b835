#pragma once
#include "core/device/Task.h"
#include "framework/devices/Connectable.h"

namespace kiv {

class BpdPrinter;

/// Describes the printer's present job to the transport, for those that announce jobs themselves. A transport
/// that does not is no failure.
class BpdTcpJobHeaderTask : public Task {
public:
  BpdTcpJobHeaderTask(BpdPrinter& printer, Connectable& connection)
      : printer_(printer), connection_(connection) {}
  int doExecute() override;

private:
  /// A property text.
  std::string makeHeader();

  BpdPrinter& printer_;
  Connectable& connection_;
};

}  // namespace kiv
