#pragma once
#include "framework/devices/PrintAdapter.h"

namespace kiv {

/// The top of a connection that is made for a search or a question, where otherwise the device is. It has to
/// live in a shared pointer: the threads that bring something up keep it meanwhile, and otherwise bring up
/// nothing.
class SharedOwner : public PrintAdapter, public std::enable_shared_from_this<SharedOwner> {
public:
  std::shared_ptr<void> hold() override { return weak_from_this().lock(); }
};

}  // namespace kiv
