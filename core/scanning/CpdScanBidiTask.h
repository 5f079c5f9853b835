#pragma once
#include "core/device/GenericBidiTask.h"
#include "protocols/esc/EscCommand.h"

namespace kiv {

/// Exchanges ESC frames with a Cpd scanner, which has to be open and not scanning. The request's own class
/// knows which frame answers it. The reply stays empty when none is expected, or when none came: then the
/// result is the transport's code, such as 1460.
class CpdScanBidiTask : public GenericBidiTask {
public:
  CpdScanBidiTask(Device& scanner, Connectable& connection, Data& request, Data& reply);

  using Observer::update;
  void update(Data& block) override;

private:
  const std::unique_ptr<const EscCommand> requestCommand_;
};

}  // namespace kiv
