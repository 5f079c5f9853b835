#pragma once
#include "framework/base/Exception.h"

namespace kiv {

/// Its code is one of the network's; 0 for a connection that the other side has closed in good order.
class WinSockException : public Exception {
public:
  using Exception::Exception;
  std::string description() const override;
};

}  // namespace kiv
