#pragma once
#include "framework/base/Data.h"

namespace kiv {

/// A request to a scanner's object store that waits for its reply.
class ObjectStoreCommand {
public:
  explicit ObjectStoreCommand(int requestId) : requestId_(requestId) {}

  /// Whether the received data is the response or the exception that answers the request. Raises what
  /// getMessageType raises.
  bool matches(const Data& received, bool& isException) const;
  bool matches(const Data& received) const {
    bool ignored;
    return matches(received, ignored);
  }

private:
  const int requestId_;
};

}  // namespace kiv
