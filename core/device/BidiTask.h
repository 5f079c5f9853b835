#pragma once
#include "core/device/GenericBidiTask.h"
#include "protocols/npa/NpaCommand.h"

namespace kiv {

/// Exchanges NPA packets with a printer. Answers 1 while the printer does not allow it, and 22 when the
/// printer refuses the command; its reply is there all the same.
class BidiTask : public GenericBidiTask {
public:
  BidiTask(Device& printer, Connectable& connection, Data& request, Data& reply);

  int doExecute() override;
  using Observer::update;
  void update(Data& block) override;

protected:
  int runMethod() override;

private:
  const NpaCommand command_;  // a copy: the transport changes the request's status while replies arrive
};

}  // namespace kiv
