#pragma once
#include "framework/devices/Connectable.h"

namespace kiv {

/// The lowest component of a stack, and the device objects at its top.
class PrintAdapter : public Connectable {
public:
  using Connectable::doAccept;
  void doAccept(Visitor& visitor) override;
};

}  // namespace kiv
