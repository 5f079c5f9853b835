#pragma once
#include "platform/include/rpc.h"

namespace platform::rpc {

/// The interface that every server has beside its own. Of its operations only the stop is served: number 3, without
/// parameters, whose reply is a status.
extern const RPC_SERVER_INTERFACE kManagement;

}  // namespace platform::rpc
