#pragma once
#include <rpc.h>

#include "framework/base/SingleInstance.h"

namespace kiv {

/// Offers the interface of PeerToPeerLoader.h over TCP, on a port that the runtime chooses.
class RpcServer : public SingleInstance<RpcServer> {
public:
  ~RpcServer();

  /// Returns when it no longer listens: with 0 after a stop, or else with the status of what has failed.
  RPC_STATUS start();
  /// For an operation; the calls that run still get their replies.
  RPC_STATUS stopListening();

private:
  friend SingleInstance;
  RpcServer();

  RPC_BINDING_VECTOR* bindings_ = nullptr;
};

/// Only callers on this computer may end the server: it would be gone for everybody, until Windows starts again.
bool mayEndServer(handle_t caller);

}  // namespace kiv
